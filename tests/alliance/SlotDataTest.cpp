/*
 * Round-trips a slot through its packed text, with digits and semicolons inside the names, then
 * loads an empty slot into the same object, where left-over values would show. The packed text of
 * an empty slot is fixed exactly.
 */
#include "alliance/SlotData.h"

#include "Test.h"

namespace {

TEST(SlotData, CanBeSavedAndLoadedWhateverTheMembersNamesContain) {
    SlotData slot;
    slot.ownedby = "Bob33;";
    slot.status = eStatus::ACTIVE;
    slot.baseCharacter = {eCharacterNames::Hopsy, 33, 4713};
    slot.resultantCharacter = {eCharacterNames::Gravecaller, 1, 11};
    slot.memberList = {{eCharacterNames::Hopsy, "2;3;33;", 4102444800}, {eCharacterNames::None, "", 3}};
    slot.basefactor = 3;
    SlotData read;
    read.Load(slot.Pack());
    EXPECT_TRUE(SameFields(read, slot)) << slot.Pack();
    read.Load(SlotData().Pack());
    EXPECT_TRUE(SameFields(read, SlotData())) << "loading a free slot clears the old one";
    EXPECT_EQ(SlotData().Pack(), "33;633;-11;01;01;33;-11;01;01;33;33;133;");
}

}  // namespace
