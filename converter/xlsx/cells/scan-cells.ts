import { type Tag, TagScanner } from './tag-scanner.ts'

/** A formula as the file stores it. */
export interface StoredFormula {
  /** Empty in a cell that shares the formula of another one. */
  readonly text: string
  readonly type: string
  /** The number under which cells share it. */
  readonly shared: string | undefined
  /** The cells that it fills, or that share it. */
  readonly ref: string | undefined
  /** It fills as many cells as it gives values. */
  readonly spills: boolean
}

/** A cell as the file stores it. */
export interface StoredCell {
  /** such as "B3"; absent where the cells just follow one another */
  readonly ref: string | undefined
  readonly style: string | undefined
  /** "s", "str", "inlineStr", "b", "e", "d"; absent for numbers */
  readonly type: string | undefined
  readonly value: string | undefined
  readonly formula: StoredFormula | undefined
  /** `s:is` as XML text */
  readonly inline: string | undefined
  /** The number of the picture, share or the like that the cell holds. Older programs show `value` in its place. */
  readonly richValue: string | undefined
}

export interface CellVisitor {
  startRow(row: Tag): void
  cell(cell: StoredCell): void
  endRow(): void
}

/**
 * Reads the rows of a sheet from its XML text. A sheet may have millions of cells: a tree of elements
 * would take ten times the time and the memory.
 */
export function scanCells(xml: string, visitor: CellVisitor): void {
  const scanner = new TagScanner(xml)
  let name = scanner.next()
  while (name !== undefined) {
    if (name === 'row') visitor.startRow(scanner)
    if (name === 'c') visitor.cell(readCell(scanner))
    else if (name === '/row' || (name === 'row' && scanner.isEmpty)) visitor.endRow()
    name = scanner.next()
  }
}

function readCell(scanner: TagScanner): StoredCell {
  const { r: ref, s: style, t: type, vm: richValue } = scanner.cellAttributes()
  let value = scanner.onlyValue()
  let formula: StoredFormula | undefined
  let inline: string | undefined
  if (value === undefined && !scanner.isEmpty) {
    // `cm` names metadata of the cell: the only kind in use marks formulas that spill.
    const spills = scanner.attribute('cm') !== undefined
    for (let name = scanner.next(); name !== undefined && name !== '/c'; name = scanner.next()) {
      if (name === 'v') value = scanner.text()
      else if (name === 'f') formula = readFormula(scanner, spills)
      else if (name === 'is') inline = scanner.element('is')
    }
  }
  return { ref, style, type, value, formula, inline, richValue }
}

function readFormula(scanner: TagScanner, spills: boolean): StoredFormula {
  return {
    type: scanner.attribute('t') ?? 'normal',
    shared: scanner.attribute('si'),
    ref: scanner.attribute('ref'),
    text: mendFormula(scanner.text()),
    spills,
  }
}

/** A list in braces that is still open at the formula's end. */
const openList = /\{(?:[^{}()"]|"[^"]*")+$/

/** Some scripts write "=" before a formula, as people type it, and lose the "}" at its end. */
function mendFormula(text: string): string {
  const formula = text.replace(/^\s*=/, '')
  return formula.includes('{') && openList.test(formula) ? `${formula}}` : formula
}
