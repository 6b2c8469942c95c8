#include "InMenu.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

class FullDisk : public InMenu {};

TEST_F(FullDisk, AFailedSaveIsReportedAndRepeated) {
    ASSERT_TRUE(Start());
    while (PutAway()) engine::RunFrames(30);
    std::string save = Files::DataFolder() + "/player.save";
    PlayerSaveData::Flush();
    Files::Remove(save), Files::Remove(save + ".previous");
    ASSERT_TRUE(Files::MakeFolder(save + "/in the way"));
    ExpectError("can't write");
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    auto isTold = [] {
        PlayerSaveData::Flush();  // waits for the disk, which is slower than the frames of this test
        PopupManager& popups = *PopupManager::Instance;
        return popups.PopupActive() && popups.ActivePopup()->callbackTag == "NotSaved";
    };
    ASSERT_TRUE(RunUntil(isTold, 30));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(RunUntil(isTold, 300)) << "the message comes again";
    Files::Remove(save);
    auto isWritten = [] {
        PlayerSaveData::Flush();
        return PlayerSaveData::Instance->Trouble().empty();
    };
    EXPECT_TRUE(RunUntil(isWritten, 10));
    EXPECT_NE(SaveFile(save).Read().Or({}), "");
}
