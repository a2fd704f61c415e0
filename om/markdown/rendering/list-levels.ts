import type { Token, Tokens } from 'marked'

/** Spaces by which a list or an item is written further in than the item that it belongs to. */
const step = 2

/**
 * Puts lists below the numbered item that they are written under. By the rules of Markdown they have to begin where
 * its text does, so at least three spaces in, and four from the tenth item on. Many people and programs write two, or
 * always three: their numbers would begin anew. What is moved takes its `raw` along, as places in the text are counted
 * by it (`segmentTokens`).
 */
export function nestLists(tokens: readonly Token[]): Token[] {
  const nested: Token[] = []
  let open: OpenList | undefined
  for (const token of tokens) {
    if (open?.take(token)) continue
    nested.push(...(open?.spacesBehind ?? []))
    open = undefined
    if (!isList(token)) {
      nested.push(nestWithin(token))
      continue
    }
    const list = nestItems(token)
    nested.push(list)
    if (list.ordered) open = new OpenList(list)
  }
  return [...nested, ...(open?.spacesBehind ?? [])]
}

/** A numbered list that may go on behind lists that are written under its items. */
class OpenList {
  readonly #list: Tokens.List
  /** Worked out once: the list's `raw` grows by each part, and browsers copy all of it when somebody looks into it. */
  readonly #indent: number
  #spaces: Token[] = []
  #hasInner = false

  /** Changes the list, which was made here. */
  constructor(list: Tokens.List) {
    this.#list = list
    this.#indent = indentOf(list)
  }

  /** Empty lines behind the last part of the list. */
  get spacesBehind(): readonly Token[] {
    return this.#spaces
  }

  /** Adds what belongs to the list, and gives whether it does. */
  take(token: Token): boolean {
    if (token.type === 'space') {
      this.#spaces.push(token)
      return true
    }
    if (!isList(token)) return false
    const isInner = indentOf(token) >= this.#indent + step
    // Behind an inner list, the parser takes the next items of this one for a new list.
    const goesOn = this.#hasInner && token.ordered
    if (!isInner && !goesOn) return false
    const list = nestItems(token)
    const { items } = this.#list
    addToItem(items.at(-1)!, isInner ? [...this.#spaces, list] : this.#spaces)
    if (!isInner) for (const item of list.items) items.push(item)
    this.#list.raw += rawOf([...this.#spaces, list])
    this.#spaces = []
    this.#hasInner = true
    return true
  }
}

/** Puts lists into each other within a numbered one, where items that begin at 1 again are written further in. */
function nestItems(list: Tokens.List): Tokens.List {
  const items: Tokens.ListItem[] = []
  let inner: Tokens.ListItem[] = []
  const endInner = (): void => {
    if (inner.length === 0) return
    addToItem(items.at(-1)!, [nestItems({ ...list, start: 1, items: inner, raw: rawOf(inner) })])
    inner = []
  }

  for (const item of list.items) {
    const isFurtherIn = items.length > 0 && indentOf(item) >= indentOf(list) + step
    if (list.ordered && isFurtherIn && (inner.length > 0 || /^ *1\D/.test(item.raw))) {
      inner.push(item)
      continue
    }
    endInner()
    items.push({ ...item, tokens: nestLists(item.tokens) })
  }
  endInner()
  // The parser leaves the line break at the list's end out of its last item.
  items.at(-1)!.raw += list.raw.slice(rawOf(items).length)
  return { ...list, items }
}

function nestWithin(token: Token): Token {
  return token.type === 'blockquote' ? { ...token, tokens: nestLists(token.tokens ?? []) } : token
}

/** Only to items that were made here. */
function addToItem(item: Tokens.ListItem, tokens: readonly Token[]): void {
  item.tokens.push(...tokens)
  item.raw += rawOf(tokens)
}

const isList = (token: Token): token is Tokens.List => token.type === 'list'

const indentOf = ({ raw }: Token): number => raw.search(/[^ ]/)

const rawOf = (tokens: readonly Token[]): string => tokens.map(({ raw }) => raw).join('')
