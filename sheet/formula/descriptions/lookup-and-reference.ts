// The notation is explained in read-descriptions.ts.
export const lookupAndReference = `
array: The list or table.
reference: The cell or range.
lookup_value: What to look for.
by_col: TRUE works with columns, FALSE or nothing with rows.

ADDRESS(row_num, column_num, [abs_num], [a1], [sheet_text]): The name of a cell, in text.
  row_num: The number of its row.
  column_num: The number of its column.
  abs_num: Where dollar signs stand: 1 or nothing before both parts, 2 before the row, 3 before the column, 4 nowhere.
  a1: FALSE writes numbers for both, as in R2C3.
  sheet_text: The name of the sheet.
  = ADDRESS(2,3) → $C$2
  = ADDRESS(2,3,4) → C2
CHOOSE(index_num, value1, [value2...]): One of several values, by its number.
  index_num: Which one, counted from 1.
  value1: The first value.
  value2: Further values.
  = CHOOSE(2,"spring","summer","autumn") → summer
COLUMN([reference]): The number of a column, where A is 1.
  reference: The cell; that of the formula if you leave it out.
  = COLUMN(C5) → 3
COLUMNS(array): How many columns a range or table has.
  = COLUMNS({1,2,3;4,5,6}) → 3
FILTER(array, include, [if_empty]) since 3.4: The rows or columns of a table for which a condition holds.
  array: The table.
  include: The condition: a TRUE or FALSE for each row, or for each column.
  if_empty: The result where it never holds.
  = FILTER({1;5;9},{1;5;9}>4) → {5;9}
FLATTEN(range1, [range2...]) since 3.6: All values in one column, row by row.
  range1: The first range.
  range2: Further ranges.
  = FLATTEN({1,2;3,4}) → {1;2;3;4}
HLOOKUP(lookup_value, table_array, row_index_num, [is_sorted]): Looks for a value in the first row of a table, and gives what stands below it in another row.
  table_array: The table.
  row_index_num: The number of the row to read, counted from 1.
  is_sorted: FALSE finds only the value itself; in a text, * stands for any letters and ? for one. TRUE or nothing also takes the next smaller one, and needs a sorted row.
  = HLOOKUP("pear",{"apple","pear";3,4},2,FALSE) → 4
HYPERLINK(link_location, [friendly_name]): A link to a page or place.
  link_location: The address.
  friendly_name: The text that is shown in its place.
  = HYPERLINK("https://example.com","Example") | The text Example, which opens the page.
IMPORTRANGE(spreadsheet_url, range_string) since 3.5: Cells of another workbook.
  spreadsheet_url: The link of the workbook.
  range_string: The cells, with the name of their sheet.
  = IMPORTRANGE(B1,"Prices!A1:C9") | These cells of the workbook whose link stands in B1.
INDEX(reference, row_num, [column_num]): What stands in a row and column of a range or table.
  reference: The range or table.
  row_num: The number of the row, counted from 1; 0 for all.
  column_num: The number of the column, counted from 1; 0 or nothing for all.
  = INDEX({1,2;3,4},2,1) → 3
INDIRECT(ref_text, [a1]): The cells whose name a text gives.
  ref_text: The name of a cell or range.
  a1: FALSE for names such as R2C3.
  = INDIRECT("B"&2) | What stands in B2.
MATCH(lookup_value, lookup_array, [match_type]): At which place a value stands in a list, counted from 1.
  lookup_array: A single row or column.
  match_type: 0 finds only the value itself; in a text, * stands for any letters and ? for one. 1 or nothing takes the largest that isn't above it, in a list that goes up; -1 the smallest that isn't below it, in a list that goes down.
  = MATCH("pear",{"apple","pear","plum"},0) → 2
OFFSET(reference, rows, cols, [height], [width]): The range that lies some rows and columns from another one.
  reference: Where to start.
  rows: How many rows further down; below 0 for up.
  cols: How many columns further on; below 0 for back.
  height: How many rows the result has; as many as before if you leave it out.
  width: How many columns the result has; as many as before if you leave it out.
  = SUM(OFFSET(A1,1,0,3,1)) | The sum of A2:A4.
ROW([reference]): The number of a row.
  reference: The cell; that of the formula if you leave it out.
  = ROW(C5) → 5
ROWS(array): How many rows a range or table has.
  = ROWS({1,2,3;4,5,6}) → 2
SORT(array, [sort_index], [sort_order], [by_col]) since 3.4: The rows of a table in order.
  array: The table.
  sort_index: By which column to sort, counted from 1; by the first if you leave it out.
  sort_order: 1 or nothing goes up, -1 down.
  = SORT({3;1;2}) → {1;2;3}
  = SORT({3;1;2},1,-1) → {3;2;1}
SORTBY(array, by_array1, [sort_order1], [by_array2...], [sort_order2...]) since 3.4: The rows of a table in the order of other lists.
  array: The table.
  by_array1: A value for each row, by which to sort.
  sort_order1: 1 or nothing goes up, -1 down.
  by_array2: Further lists, for rows that are equal by those before.
  sort_order2: The direction of each.
  = SORTBY({"a";"b";"c"},{3;1;2}) → {b;c;a}
TRANSPOSE(array) since 3.4: A table with its rows as columns.
  = TRANSPOSE({1,2;3,4}) → {1,3;2,4}
UNIQUE(array, [by_col], [exactly_once]) since 3.4: The rows of a table without those that repeat others.
  array: The table.
  exactly_once: TRUE gives only those that nothing repeats.
  = UNIQUE({1;2;2;3}) → {1;2;3}
VLOOKUP(lookup_value, table_array, col_index_num, [is_sorted]): Looks for a value in the first column of a table, and gives what stands beside it in another column.
  table_array: The table.
  col_index_num: The number of the column to read, counted from 1.
  is_sorted: FALSE finds only the value itself; in a text, * stands for any letters and ? for one. TRUE or nothing also takes the next smaller one, and needs a sorted column.
  = VLOOKUP("pear",{"apple",3;"pear",4},2,FALSE) → 4
XLOOKUP(lookup_value, lookup_array, return_array, [if_not_found], [match_mode], [search_mode]) since 3.5: Looks for a value in a list, and gives what stands at the same place of another one.
  lookup_array: The row or column in which to look.
  return_array: The range from which the result comes.
  if_not_found: The result where the value isn't there.
  match_mode: What counts as found.
  search_mode: In which direction to look.
  ! The match mode is one of these:
  - 0 or nothing: the value itself
  - -1: the value itself, or the next smaller one
  - 1: the value itself, or the next larger one
  - 2: a text with wildcards, where * stands for any letters and ? for one
  ! The search mode is one of these:
  - 1 or nothing: from the first to the last
  - -1: from the last to the first
  - 2: fast, in a list that goes up
  - -2: fast, in a list that goes down
  = XLOOKUP("pear",{"apple";"pear"},{3;4}) → 4
  = XLOOKUP("plum",{"apple";"pear"},{3;4},"none") → none
`
