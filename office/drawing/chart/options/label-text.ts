import { isNumber, isString } from '../values.ts'

/** What a chart itself has written at one of its points. */
export interface LabelText {
  readonly text: string
  /** written after the text, null for the value that is drawn; without one, the text is all */
  readonly value?: number | null
}

/** Undefined where the chart leaves it to the value. */
export function readLabelText(written: unknown): LabelText | undefined {
  if (isString(written)) return { text: written }
  if (isNumber(written)) return { text: '', value: written }
  if (!Array.isArray(written) || !isString(written[0])) return undefined
  return { text: written[0], value: isNumber(written[1]) ? written[1] : null }
}
