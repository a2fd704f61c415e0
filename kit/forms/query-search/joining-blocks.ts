/*
 * Makes the blocks that join clauses and group them, and tells them apart by their text, which is
 * their value as well. `Grammar` creates them once a word stands where one may, so the
 * constructors don't check what they are given.
 */
import { Block } from './blocks.ts'

const plainSpan = (kind: string) => `<span class="v-search-block v-search-block-${kind}">{}</span>`

export const CONJUNCTIONS_TITLE = ['and', 'or'] as const

/** Joins two clauses */
export class Conjunction extends Block {
  override type = 'conjunction'
  override decorator = plainSpan('conjunction')

  constructor(text: string) {
    super(text)
    this.value = text
  }

  isAnd(): boolean {
    return this.text === 'and'
  }

  isOr(): boolean {
    return this.text === 'or'
  }
}

export const OPEN_BRACKET = '('
export const CLOSE_BRACKET = ')'
export const BRACKET_TOKEN = [OPEN_BRACKET, CLOSE_BRACKET] as const

export class Bracket extends Block {
  override type = 'bracket'
  override decorator = plainSpan('bracket')

  constructor(text: string) {
    super(text)
    this.value = text
  }

  isOpen(): boolean {
    return this.text === OPEN_BRACKET
  }

  isClose(): boolean {
    return this.text === CLOSE_BRACKET
  }
}

/**
 * Without a kind it gives both, the opening one first.
 */
export function getBracketToken(kind?: 'open' | 'close'): readonly string[] {
  if (kind === 'open') return [OPEN_BRACKET]
  return kind === 'close' ? [CLOSE_BRACKET] : BRACKET_TOKEN
}

/**
 * A plain word "(" doesn't count until `Grammar` has made a bracket of it.
 */
export function isOpenBracket(block: Block | undefined): boolean {
  return block instanceof Bracket && block.isOpen()
}

export function isCloseBracket(block: Block | undefined): boolean {
  return block instanceof Bracket && block.isClose()
}
