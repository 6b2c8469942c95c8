#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "fight/ai/tables/TableCell.h"

// A table of weights: rows and columns have names, cells are texts. Of a name that occurs twice the first counts.
class Matrix {
public:
    explicit Matrix(std::string cellType = "String") : type(std::move(cellType)) {}

    std::size_t Count() const { return columns.size() * rows.size(); }
    bool Any() const { return !cells.empty(); }
    TableValue GetObject(std::size_t row, std::size_t column) const;  // empty outside
    void SetObject(const TableValue& value, std::size_t row, std::size_t column);
    TableValue At(std::string_view row, std::string_view column) const;  // throws std::out_of_range for no such name
    void Set(std::string_view row, std::string_view column, const TableValue& value);

    using Accepts = std::function<bool(const std::string& name)>;
    void AddRow(const std::string& name, const Matrix& source);  // of that name in the source, for common columns
    void AddRows(const Matrix& source, const Accepts& accepts = {});
    void AddRow(const std::string& name, const std::vector<std::string>& values);
    std::vector<std::string> GetRow(std::string_view name) const;
    void DeleteRow(std::string_view name);  // never the first, like DeleteColumn
    void AddColumn(const std::string& name, const Matrix& source);
    void AddColumn(const std::string& name, const std::vector<std::string>& values);
    std::vector<std::string> GetColumn(std::string_view name) const;
    void DeleteColumn(std::string_view name);
    void Clear();

    std::string type, title;
    std::vector<std::string> columns, rows;
    std::vector<Row> cells;  // one for each row name
    FIELDS(type, title, columns, rows, cells)
};

// A table that the game ships and that a content file of the service may replace.
class MatrixContainer : public Matrix {
public:
    static Ptr<MatrixContainer> Open(std::string_view path);  // a copy of the shipped one; empty when there is none

    void Load() { Load("AI_Configs/Weighted_Matrices/" + name + ".txt"); }
    void LoadVSWeightMatrix() { Load("29_VS_Revamp/VS_CHAR_WEIGHTS.txt"); }
    std::string Print() const;  // the form of the content files

    std::string name;  // the last part of its path

private:
    void Load(const std::string& file);
};
