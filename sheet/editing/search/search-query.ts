import { escapeRegExp } from 'es-toolkit'

export interface SearchQuery {
  readonly text: string
  readonly matchCase?: boolean
}

export interface ReplaceQuery extends SearchQuery {
  /** Takes the place of what is found. */
  readonly replacement: string
}

/** Null where nothing is searched for. */
export function createPattern({ text, matchCase = false }: SearchQuery): RegExp | null {
  return text === '' ? null : new RegExp(escapeRegExp(text), matchCase ? 'gu' : 'giu')
}
