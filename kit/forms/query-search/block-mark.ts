import { htmlEncode } from '#kit/core/dom/markup.ts'

/*
 * A block stands in the editable area as an element, and is read back from it after each edit. The
 * mark carries what its text doesn't say.
 */

export interface BlockMark {
  readonly value?: unknown
  readonly text?: string
}

/** Half of a character of two code units, as an edit may leave it: `encodeURIComponent` fails on it. */
const loneSurrogates = /\p{Surrogate}/gu

export function serializeMark(text: string, value: unknown): string {
  const mark = {
    value: Array.isArray(value) ? JSON.stringify(value) : value,
    text: encodeURIComponent(text.replace(loneSurrogates, '\uFFFD')),
  }
  return encodeURI(JSON.stringify(mark))
}

/** Nothing for a mark that nobody can read. */
export function deserializeMark(mark: string): BlockMark | undefined {
  try {
    const { text, ...others } = JSON.parse(decodeURI(mark))
    return text === undefined ? others : { ...others, text: decodeURIComponent(text) }
  } catch {
    return undefined
  }
}

/** Puts text and mark into a template's places, both as they stand. */
export function fillTemplate(template: string, text: string, mark: string): string {
  return template
    .replace('{}', () => htmlEncode(text))
    .replace('{serialize}', () => mark.replaceAll('&', '&amp;'))
}
