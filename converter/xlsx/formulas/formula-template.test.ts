/*
 * Runs formulas as a workbook file holds them through `FormulaTemplate.read`, which cuts them into
 * pieces for a home cell, and then `write`, which joins the pieces for a target cell. The expected
 * text is what the engine should get; undefined covers both a formula that `read` rejects and a
 * range that has no value for the target cell. The cases share one made-up workbook, so a change
 * to its tabs, tables or names shifts many expected texts at once.
 */
import { expect, it } from 'vitest'
import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import type { FormulaContext } from './formula-context.ts'
import { FormulaTemplate } from './formula-template.ts'

/**
 * The order counts: "My:Jan!" takes the tabs from index 3 to 4, so a tab put between them would
 * add an argument to the expected SUM.
 */
const sheetNames = ['Data', 'My Sheet', 'Last', 'My', 'Jan']
/**
 * Areas count from 0 and include headers and totals. Sales has rows 0 to 5 with one of each, which
 * leaves `$C$2:$C$5` for Amount; Raw has no totals, so its data goes on to row 6.
 */
const context: FormulaContext = {
  tables: new Map([
    [
      'sales',
      {
        name: 'Sales',
        sheetName: 'Data',
        area: { top: 0, left: 0, bottom: 5, right: 2 },
        headerRows: 1,
        totalsRows: 1,
        columns: new Map(['item', '# net', 'amount'].map((name, at) => [name, at])),
      },
    ],
    [
      'raw',
      {
        name: 'Raw',
        sheetName: 'Data',
        area: { top: 0, left: 7, bottom: 5, right: 8 },
        headerRows: 1,
        totalsRows: 0,
        columns: new Map([['#data', 1]]),
      },
    ],
  ]),
  sheetNames,
  findSheetName: name => sheetNames.find(one => one.toLowerCase() === name.toLowerCase()),
  spills: new Map([
    ['Data!F2', { writeHome: () => 'FILTER(A2:B9,Last!A2:A9>1)' }],
    ['My Sheet!F2', { writeHome: () => 'SORT(A2:B9,Last!A2)' }],
  ]),
  // Letters must match exactly here. `TWICE` is in capitals because function names are looked up
  // in upper case. `Above` is relative to the sheet's first cell: one row up from A1 wraps round
  // to the last row, so in D3 it means D2.
  definitionOf: name =>
    new Map([
      ['Rates', 'Data!$B$2:$B$9'],
      ['Above', 'Data!A1048576'],
      ['Tax', '0.2'],
      ['TWICE', '_xlfn.LAMBDA(_xlpm.x,_xlpm.x*2)'],
      ['Moving', 'OFFSET(Data!$B$2,0,0,9)'],
    ]).get(name),
}
/**
 * Row 2 and column 3 count from 0, so the formula stands in D3: that's why `A1:A9` used as one
 * value becomes `A3`, and `A5:A9` has none.
 */
const write = (formula: string, row = 2, col = 3, block?: BlockSize) =>
  FormulaTemplate.read(formula, { sheetName: 'Data', row, col }, context, block)?.write(row, col)

it.each([
  ['SUM(Sales[Amount])', 'SUM($C$2:$C$5)'],
  ['Sales[[#This Row],[Amount]]*2', '$C3*2'],
  ["Sales[[#This Row],['# Net]]", '$B3'],
  ["[@['# Net]]", undefined],
  ["SUM(Raw['#Data])", 'SUM($I$2:$I$6)'],
  ['Sales[[#This Row],Amount]*SUM(Sales[[#Data], [Item] : [Amount]])', '$C3*SUM($A$2:$C$5)'],
  ['SUM(Sales[[#Totals],[Item]:[Amount]])', 'SUM($A$6:$C$6)'],
  ['ROWS(Sales[#All])+ROWS(Sales)', 'ROWS($A$1:$C$6)+ROWS($A$2:$C$5)'],
  ['SUM(Sales[None])', undefined],
  ['SUM(INDIRECT("Sales[Amount]"),INDIRECT("B2"))', 'SUM(INDIRECT("$C$2:$C$5"),INDIRECT("B2"))'],
  ['SUM(INDIRECT("Sales["&A1&"]"))', undefined],
  ['SUM([1]Book!A1)', undefined],
  ['IFERROR(__xludf.DUMMYFUNCTION("QUERY(""A1"")"),2)', 'IFERROR(#NAME?,2)'],
  ['_xlfn.CONCAT("_xlfn.",A1)', 'CONCAT("_xlfn.",A1)'],
  ["'My Sheet'!#REF!+SUM(Data!#REF!)", '#REF!+SUM(#REF!)'],
  ['_xlfn.LAMBDA(_xlpm.x,_xlpm.y,_xlpm.x)(1,A1:A9)', 'LAMBDA(x,y,x)(1,A1:A9)'],
  ['SUM(1)(2)', undefined],
  ['_xlfn.LET(_xlpm.f,_xlfn.LAMBDA(_xlpm.x,_xlpm.x+1),_xlpm.f(2))', 'LET(f,LAMBDA(x,x+1),F(2))'],
  ['Twice(SUM(A1:A9))+Tax(1)', undefined],
  ['Twice(A1:A9)', 'TWICE(A1:A9)'],
  ["SUM(Data:'My Sheet'!A1:B2)", "SUM(Data!A1:B2,'My Sheet'!A1:B2)"],
  ['SUM(A1:C3 B2:D9)', 'SUM(B2:C3)'],
  ['SUM(A1:C3 Data!B2:D9)', 'SUM(Data!B2:C3)'],
  ['SUM(Last!A1:C3 Last!B2:D9)', 'SUM(Last!B2:C3)'],
  ['SUM(Last!A1:C3 Data!B2:D9)', undefined],
  ['SUM(Last!A1:C3 B2:D9)', undefined],
  ['SUM(Rates A3:C5)+SUM( Rates )', 'SUM(Data!B3:B5)+SUM( Rates )'],
  ['A3:C3 Rates', 'Data!B3'],
  ['SUM(Rates INDIRECT("A3:C3"))', undefined],
  ['SUM(My:Jan!A1,1)', 'SUM(My!A1,Jan!A1,1)'],
  ["SUM(my:JAN!A1,'MY SHEET'!A1,Lost!A1)", "SUM(My!A1,Jan!A1,'My Sheet'!A1,Lost!A1)"],
  ['SUM((A1:A3,C1),2)', 'SUM(A1:A3,C1,2)'],
  ['LARGE((A1,B1),1)', 'LARGE(FLATTEN(A1,B1),1)'],
  ['AREAS((A1,B1))', undefined],
  ['A1,B1', undefined],
  ['COLUMNS((A1,B1))', undefined],
  ['A1:A9*2', 'A3*2'],
  ['A5:A9*2', undefined],
  ['SUM(A1:A9)', 'SUM(A1:A9)'],
  ['SUMPRODUCT(A1:A9*2)', 'SUMPRODUCT(A1:A9*2)'],
  ['VLOOKUP(A:A,B:C,2,0)', 'VLOOKUP(A3,B:C,2,0)'],
  ['COUNTIFS(A:A,A:A,B:B,B:B)', 'COUNTIFS(A:A,A3,B:B,B3)'],
  ['(A1:A9)*2+IF(A1,B1:B9)', '(A3)*2+IF(A1,B3)'],
  ['SUM(IF(A1,B1:B9),CHOOSE(2,0,(B1:B9)))', 'SUM(IF(A1,B1:B9),CHOOSE(2,0,(B1:B9)))'],
  ['XLOOKUP(A1:A9,B1:B9,C1:C9*2)', 'XLOOKUP(A3,B1:B9,C1:C9*2)'],
  ['ROW(A1:A9)', 'INDEX(FLATTEN(ROW(A1:A9)),1)'],
  ['COUNTIF(A:A,{1,2})', 'INDEX(FLATTEN(COUNTIF(A:A,{1,2})),1)'],
  ['SUM(TRANSPOSE(A1:A9))', 'SUM(TRANSPOSE(A1:A9))'],
  ['IFERROR(MMULT(A1:A9,B1:J1),0)', 'INDEX(FLATTEN(IFERROR(MMULT(A1:A9,B1:J1),0)),1)'],
  ['IFERROR(_xlfn.UNIQUE(A1:A9),0)', 'IFERROR(UNIQUE(A1:A9),0)'],
  ['Rates*2+SUM(Rates)', 'Data!B3*2+SUM(Rates)'],
  ['Above+Tax', 'Data!D2+Tax'],
  ['Rates', 'Data!B3'],
  ['Data!Rates', 'Data!B3'],
  ['SUM(Data!Rates)+Data!Unknown', 'SUM(Data!Rates)+Data!Unknown'],
  ['Moving', undefined],
  ['SUM(Moving)', 'SUM(Moving)'],
  ['Moving*2', undefined],
  ['SUM({1,2;3,4})', 'SUM({1,2;3,4})'],
  ['_xlfn.LET(_xlpm.Rates,1,_xlpm.Rates*2)', 'LET(Rates,1,Rates*2)'],
  ['LET(a,A1:A9,SUM(a)/ROWS(a))', 'INDEX(FLATTEN(LET(a,A1:A9,SUM(a)/ROWS(a))),1)'],
  ['ROWS(_xlfn.ANCHORARRAY(F2))', 'ROWS((FILTER(A2:B9,Last!A2:A9>1)))'],
  ["SUM(_xlfn.ANCHORARRAY('My Sheet'!$F$2),1)", "SUM((SORT('My Sheet'!A2:B9,Last!A2)),1)"],
  ['SUM(_xlfn.ANCHORARRAY(F3))', undefined],
])('writes %s as %s', (formula, expected) => {
  expect(write(formula)).toBe(expected)
})

// Giving a block, even of 1 x 1, keeps `A5:A9` whole where a plain formula in D3 would be
// undefined. For 3 x 1 cells, the 5 x 2 result loses two rows and then one column. SUM gives a
// single value, so nothing is put around it.
it.each([
  ['A5:A9*2', 5, 1, 'A5:A9*2'],
  ['A5:A9*2', 1, 1, 'INDEX(FLATTEN(A5:A9*2),1)'],
  ['A5:B9*2', 3, 1, 'FILTER(FILTER(A5:B9*2,SEQUENCE(5)<=3),SEQUENCE(1,2)<=1)'],
  ['SUM(A5:A9*2)', 1, 1, 'SUM(A5:A9*2)'],
])(
  'keeps whole ranges of the array formula %s for %i x %i cells',
  (formula, height, width, text) => {
    expect(write(formula, 2, 3, { height, width })).toBe(text)
  },
)

it('moves with the cells that share it', () => {
  const template = FormulaTemplate.read(
    'A1*$A1*A$1+Sales[@Amount]+B1:B9+SUM($B:$B 2:2)',
    { sheetName: 'Data', row: 0, col: 3 },
    context,
  )
  // From D1 to E3 is two down and one right: `A1` becomes `B3`, and parts with "$" stay. The
  // common cell `$B2` is found on reading and only then moves to `$B4`.
  expect(template?.write(2, 4)).toBe('B3*$A3*B$1+$C3+C3+SUM($B4)')
})

it('reads names once that use each other many times', () => {
  const definitionOf = (name: string) => {
    // Level 0, like any name of another form, gives "1" and ends the chain.
    const level = Number(/^level_(\d+)$/.exec(name)?.[1])
    return level > 0 ? new Array(30).fill(`level_${level - 1}`).join('+') : '1'
  }
  const place = { sheetName: 'Data', row: 0, col: 0 }
  // Read anew at each use, the names would take about 30 to the power of 20 readings. The spread
  // makes a new context object, and meanings are kept by context, so none come from the cases
  // above.
  const template = FormulaTemplate.read('level_20', place, { ...context, definitionOf })
  // No level holds a relative reference, so the name itself is kept instead of being written out.
  expect(template?.write(0, 0)).toBe('level_20')
})
