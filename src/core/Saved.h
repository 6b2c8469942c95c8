#pragma once

// For headers of records that list the fields of their saved text in a function `Saved`. See TextRecord.h.
namespace TextRecord {
class Fields;
struct Part;
}  // namespace TextRecord
