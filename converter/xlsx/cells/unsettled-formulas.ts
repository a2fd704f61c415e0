import type { FilledCells } from '#sheet/model/workbook/snapshot.ts'
import { oneCell } from '../formulas/fit-block.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { computeCell, showError, someError } from './compute-cell.ts'
import { FormulaReaders } from './formula-readers.ts'
import { FormulaSources, timeCall } from './formula-sources.ts'
import { isLocalText } from './local-text.ts'
import type { SettledCell } from './settled-cell.ts'
import type { SourceFormula } from './source-formula.ts'
import { hasAnyResult } from './uncomputed-cells.ts'
import type { WrittenDates } from './written-dates.ts'

export interface SettledSheet {
  readonly name: string
  readonly settled: readonly SettledCell[]
  /** Its rules ask which cells have formulas: none of them is a mere value. */
  readonly asksForFormulas: boolean
}

/** What the formulas of a workbook have in common. */
export interface SettledWorkbook {
  readonly sheets: readonly SettledSheet[]
  readonly formulas: FormulaContext
  readonly styles: CellStyles
  /** what the workbook's names stand for */
  readonly definitions: readonly string[]
  readonly dates: WrittenDates
  /** The file itself wants everything computed. */
  readonly isOutdated: boolean
  /** Formulas may need their own results, which the engine can't find: what is stored stands. */
  readonly isIterative: boolean
  /** A stored 0 may stand for a text. */
  readonly hasUnsureZeros: boolean
}

interface Candidate extends SettledCell {
  readonly sheet: SettledSheet
}

/** Only its formula says where a link leads. */
const linkCall = /\bHYPERLINK\s*\(/i
const randomCall = /\bRAND(?:BETWEEN|ARRAY)?\s*\(/i

/** Ranges that are looked at, which takes a second. Beyond them, the engine gets every formula that reads anything. */
const mostSteps = 10_000_000
/** Cells in all blocks that array formulas fill. The engine keeps a list for each; further ones stay as stored. */
const mostFilled = 100_000

/**
 * Gives the engine those formulas of a workbook whose stored results may no longer be right: the ones without
 * a result, those that ask for the time, and all that reads their cells. All others are mere values from then
 * on. Answers whether the engine gets any.
 */
export function computeUnsettled(workbook: SettledWorkbook): boolean {
  const cells = workbook.sheets.flatMap(sheet => sheet.settled)
  const hasResults = hasAnyResult(cells)
  const isStale = (workbook.isOutdated && !workbook.isIterative) || !hasResults
  const isComputed = (cell: SettledCell) =>
    lacksResult(cell, workbook) ||
    timeCall.test(cell.formula.text) ||
    linkCall.test(cell.formula.text)
  // A quick look first, as nearly all workbooks are settled. It has to find whatever the class below would.
  const isAnyUnsettled =
    isStale ||
    workbook.sheets.some(({ asksForFormulas }) => asksForFormulas) ||
    workbook.definitions.some(text => timeCall.test(text)) ||
    cells.some(isComputed)
  if (cells.length === 0 || !isAnyUnsettled) return false
  const isAny = new UnsettledFormulas(workbook, { isStale, hasResults }).compute()
  // Nobody is to take these zeros for results.
  for (const cell of cells) {
    if (!hasResults || lacksResult(cell, workbook)) delete cell.entry.r
  }
  return isAny
}

function lacksResult(
  { hasResult, isZero }: SettledCell,
  { hasUnsureZeros }: SettledWorkbook,
): boolean {
  return !hasResult || (isZero && hasUnsureZeros)
}

/** A random number can't be out of date, unless it was made of other cells. */
function isChance({ isZero, formula, row, col }: SettledCell): boolean {
  if (isZero || !randomCall.test(formula.text)) return false
  return formula.listReferences(row, col)?.length === 0
}

/**
 * What the engine is told of the cells that a formula fills. Nothing where it fills as many as it gives values, and gave
 * a single one when the file was stored: computed anew, it may give more.
 */
function findBlock({ size, spills }: SourceFormula): FilledCells | undefined {
  if (!size || !spills) return size
  return size.height * size.width > 1 ? { ...size, isOpen: true } : undefined
}

class UnsettledFormulas {
  readonly #workbook: SettledWorkbook
  /** Whether the file has any results, rather than the same zero or empty text for every formula. */
  readonly #hasResults: boolean
  /** by the sheet's name in lower case */
  readonly #readers: ReadonlyMap<string, FormulaReaders<Candidate>>
  readonly #sources: FormulaSources
  /** Their results can't be the ones of today. */
  readonly #changing = new Set<Candidate>()
  readonly #roaming: Candidate[] = []
  /**
   * The engine gets these, but no others because of them, as their results haven't changed: links, errors of which only
   * the kind is missing, and all formulas of sheets whose rules look for formulas.
   */
  readonly #quiet: Candidate[] = []

  constructor(
    workbook: SettledWorkbook,
    { isStale, hasResults }: { readonly isStale: boolean; readonly hasResults: boolean },
  ) {
    this.#workbook = workbook
    this.#hasResults = hasResults
    this.#sources = new FormulaSources(workbook.formulas)
    this.#readers = new Map(
      workbook.sheets.map(({ name }) => [name.toLowerCase(), new FormulaReaders()]),
    )
    for (const sheet of workbook.sheets) {
      for (const cell of sheet.settled) {
        if (hasResults && isLocalText(cell.formula.text, cell.entry.v)) continue
        const candidate = { ...cell, sheet }
        if (sheet.asksForFormulas) this.#quiet.push(candidate)
        const lacksKind = !cell.hasResult && cell.isError && !timeCall.test(cell.formula.text)
        const isOutdated = isStale && !isChance(cell)
        if (!isStale && lacksKind) this.#quiet.push(candidate)
        else if (isOutdated || lacksResult(cell, workbook)) this.#changing.add(candidate)
        else if (!workbook.isIterative) this.#noteSources(candidate)
      }
    }
  }

  /** Answers whether there are any. */
  compute(): boolean {
    const { styles } = this.#workbook
    let isAnyComputed = false
    let room = mostFilled
    for (const one of new Set([...this.#spread(), ...this.#quiet])) {
      const isShown = one.hasResult && this.#hasResults
      // A formula that has no value for one of its ranges here gives an error, but a result that is shown stays instead.
      const lost = isShown || one.isError ? undefined : someError
      const text = one.formula.write(one.row, one.col, lost)
      if (text === undefined) {
        // Mostly a function is unknown.
        if (!isShown) showError(one, one.isError ? someError : '#NAME?', styles)
        continue
      }
      const { height, width } = one.formula.size ?? oneCell
      const others = height * width - 1
      const fits = others <= room
      if (fits) room -= others
      // Without a result to show, the formula is computed as if it filled its own cell alone.
      else if (one.hasResult) continue
      const block = fits ? findBlock(one.formula) : undefined
      this.#workbook.dates.learn(text, one.sheet.name, one.entry.v)
      computeCell(one, text, { stands: !this.#changing.has(one), block }, styles)
      isAnyComputed = true
    }
    return isAnyComputed
  }

  /** Has the candidate found by the cells that it reads, or counts it among those that change anyway. */
  #noteSources(candidate: Candidate): void {
    const { sheet, formula, row, col } = candidate
    const named = formula.listReferences(row, col)
    if (!named) return
    const { text } = formula
    const { refs, asksForTime, isRoaming } = this.#sources.read(text, named, sheet.name)
    if (asksForTime) {
      this.#changing.add(candidate)
      return
    }
    if (isRoaming) this.#roaming.push(candidate)
    if (linkCall.test(text)) this.#quiet.push(candidate)
    for (const ref of refs) this.#readers.get(ref.shName!.toLowerCase())?.add(ref, candidate)
  }

  /** The changing formulas, and all that read their cells, directly or through others. */
  #spread(): ReadonlySet<Candidate> {
    const found = new Set(this.#changing)
    if (found.size === 0) return found
    for (const one of this.#roaming) found.add(one)
    const add = (reader: Candidate) => found.add(reader)
    let steps = 0
    // The set grows meanwhile.
    for (const { sheet, row, col, formula } of found) {
      const readers = this.#readers.get(sheet.name.toLowerCase())!
      const block = formula.block ?? { top: row, left: col, bottom: row, right: col }
      for (let y = block.top; y <= block.bottom; y++) {
        for (let x = block.left; x <= block.right; x++) {
          steps += 1 + readers.take(y, x, add)
          if (steps <= mostSteps) continue
          for (const one of this.#readers.values()) one.visitAll(add)
          return found
        }
      }
    }
    return found
  }
}
