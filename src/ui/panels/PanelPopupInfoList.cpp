#include "ui/panels/PanelPopupInfoList.h"

#include "config/Localization.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelPopupInfoList);

void PanelPopupInfoList::ShowPopup(const std::string& title, const std::vector<std::string>& keys,
                                   const std::vector<std::string>& textures, bool tutorial) {
    if (keys.empty() || keys.size() != textures.size()) return ClosePopup(true);
    labelTitle->SetText(title);
    infoKeys = keys, infoTextures = textures;
    InitInfo();
    ChangeInfo(0);
    if (tutorial) SetClosable(infoKeys.size() == 1);
}

void PanelPopupInfoList::SetClosable(bool isClosable) {
    buttonClose->SetActive(isClosable), SetActive(labelLater, !isClosable);
    labelLater->SetText(ControlText("k_INFO_LATER"));
}

void PanelPopupInfoList::InitInfo() {
    for (std::size_t i = dotObjects.size(); i < infoKeys.size(); ++i) {
        SceneObject* dot = SceneObject::New("dot", &gridDots->Object());
        auto* sprite = dot->Add<UISprite>();
        sprite->SetSprite("Dot");
        sprite->SizeToSprite();
        sprite->SetAlpha(0.25f);
        dotObjects.push_back(dot);
    }
    gridDots->Reposition();
}

void PanelPopupInfoList::ChangeInfo(int newIndex) {
    if (newIndex == infoIndex || newIndex < 0 || newIndex >= int(infoKeys.size())) return;
    ChangeDots(newIndex);
    textureInfo->SetPicture(fmt::format(PATH_TEXTURE, infoTextures[std::size_t(newIndex)]));
    labelInfo->SetText(Localize(infoKeys[std::size_t(newIndex)]));
    buttonPrev->SetActive(newIndex > 0);
    buttonNext->SetActive(newIndex + 1 < int(infoKeys.size()));
    infoIndex = newIndex;
}

void PanelPopupInfoList::ChangeDots(int newIndex) {
    auto show = [&](int index, float alpha, float scale) {
        if (index < 0 || index >= int(dotObjects.size())) return;
        SceneObject* dot = dotObjects[std::size_t(index)].Get();
        TweenAlpha::Begin(dot, 0, alpha);
        TweenScale::Begin(dot, 0, scale);
    };
    show(dotIndex, 0.25f, 1);
    show(newIndex, 1, 1.25f);
    dotIndex = newIndex;
}

void PanelPopupInfoList::OnButton_Prev() { ChangeInfo(infoIndex - 1); }
void PanelPopupInfoList::OnButton_Next() {
    ChangeInfo(infoIndex + 1);
    if (infoIndex + 1 == int(infoKeys.size())) SetClosable(true);
}
void PanelPopupInfoList::OnButton_Later() { OnButton_Close(); }
