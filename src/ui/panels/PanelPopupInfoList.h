#pragma once
#include "ui/PopUpBase.h"

// A popup with several pages. Each has a picture and a text.
class PanelPopupInfoList : public PopUpBase {
public:
    static constexpr const char* PATH_TEXTURE = "03_UI_Assets/TexturesUI/Popup/{0}";

    // `keys` and `textures` have the same length. In a tutorial the close button appears when the player reaches the
    // last page.
    void ShowPopup(const std::string& title, const std::vector<std::string>& keys,
                   const std::vector<std::string>& textures, bool tutorial);
    HANDLER(OnButton_Prev);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_Later);
    int Page() const { return infoIndex; }

private:
    WIDGET(SceneObject, buttonClose);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelLater);
    WIDGET(UILabel, labelInfo);
    WIDGET(UITexture, textureInfo);
    WIDGET(SceneObject, buttonPrev);
    WIDGET(SceneObject, buttonNext);
    WIDGET(UIGrid, gridDots);

    void InitInfo();
    void SetClosable(bool isClosable);
    void ChangeInfo(int newIndex);
    void ChangeDots(int newIndex);

    std::vector<Ref<SceneObject>> dotObjects;
    int infoIndex = -1, dotIndex = -1;
    std::vector<std::string> infoKeys, infoTextures;
};
