/*
 * Cuts a typed formula into styled runs and notes which of them refer to cells. The tokens, the
 * runs and the references come out of one pass in `parse`, so their offsets and colours agree, and
 * the cells can be framed in the colour that their text has.
 */
import type { Sheet } from '../../../model/cells/sheet.ts'
import { getLocaleConverter } from '../../../model/locale/locale-converter.ts'
import { PEER_COLORS } from '../../../shared/grid-look.ts'
import type { TextRange } from '../../../shared/text-selection.ts'
import { RangeAddress } from '../../../syntax/range-address.ts'
import { isReferenceToken } from '../../../syntax/range-group-token.ts'
import type { FormulaTokenList } from '../../../syntax/token-list.ts'
import { type TextRun, TextRunList } from '../text/text-run-list.ts'

/** Offsets count from the formula's start. */
export interface FormulaReference extends TextRange {
  readonly address: RangeAddress
  /** which of `PEER_COLORS`, from 1 */
  readonly color: number
}

/** A formula while it is typed: a run for each piece, references in colours of their own. */
export class FormulaRunList extends TextRunList {
  readonly tokens: FormulaTokenList
  readonly references: readonly FormulaReference[]

  private constructor(
    runs: readonly TextRun[],
    tokens: FormulaTokenList,
    references: readonly FormulaReference[],
  ) {
    super(runs)
    this.tokens = tokens
    this.references = references
  }

  static parse(text: string, sheet: Sheet): FormulaRunList {
    const tokens = getLocaleConverter(sheet.getWorkbook().getLocale()).localeTokenize(text)
    const references: FormulaReference[] = []
    let [count, end] = [0, 0]
    // One run for each token, in the same order, so the index of a token is also that of its run.
    // With the pieces "=", "A1", "+" and "B2", the references get the offsets 1 to 3 and 4 to 6.
    const runs = tokens.getTokens().map(token => {
      const run = { text: token.getText(), style: null }
      const start = end
      end += run.text.length
      const address = isReferenceToken(token) ? RangeAddress.create(run.text, sheet) : null
      // A range without an address still takes a colour below, but isn't listed as a reference.
      if (!address && !token.isRange()) return { ...run, className: 'formula-text' }
      // Counts by occurrence: a cell named twice gets two colours. After the last colour, the
      // first one comes again.
      const color = (count++ % PEER_COLORS.length) + 1
      if (address) references.push({ address, color, start, end })
      return { ...run, className: `formula-text formula-range-${color}` }
    })
    return new FormulaRunList(runs, tokens, references)
  }
}
