export type EndOfLineSpace = 'wrap' | 'hang'

export interface WhiteSpaceRule {
  readonly textWrapping: 'wrap' | 'nowrap'
  /** how space, tab and line feed behave at the end of a line */
  readonly endOfLineSpace: EndOfLineSpace
  /** how the ideographic space behaves there */
  readonly endOfLineOtherSpace: EndOfLineSpace
}

/**
 * A rule field by field, or the name of a CSS white-space value. Of these, only "pre-wrap" makes a difference: spaces
 * hang over a line's end then.
 */
export type WhiteSpaceOption = Partial<WhiteSpaceRule> | string | null | undefined

export function resolveWhiteSpaceRule(option: WhiteSpaceOption): WhiteSpaceRule {
  if (option === 'pre-wrap') {
    return { textWrapping: 'wrap', endOfLineSpace: 'hang', endOfLineOtherSpace: 'hang' }
  }
  const rule = typeof option === 'string' ? undefined : option
  return {
    textWrapping: rule?.textWrapping ?? 'wrap',
    endOfLineSpace: rule?.endOfLineSpace ?? 'wrap',
    endOfLineOtherSpace: rule?.endOfLineOtherSpace ?? 'wrap',
  }
}
