import type { Token, Tokens } from 'marked'

/** Spaces before the first of a list or item that belongs to the item above it. */
const step = 2

/**
 * Puts lists below the numbered item that they are written under. By the rules of Markdown they have to begin where
 * its text does, so at least three spaces in, and four from the tenth item on. Many people and programs write two, or
 * always three: their numbers would begin anew.
 */
export function nestLists(tokens: readonly Token[]): Token[] {
  const nested: Token[] = []
  /** the numbered list that may go on */
  let open: Tokens.List | null = null
  let openIndent = 0
  /** what stands between that list and the next token */
  let spaces: Token[] = []
  let hasInner = false
  const close = (): void => {
    nested.push(...spaces)
    spaces = []
    open = null
    hasInner = false
  }

  for (const token of tokens) {
    if (token.type === 'space' && open) {
      spaces.push(token)
      continue
    }
    if (!isList(token)) {
      close()
      nested.push(nestWithin(token))
      continue
    }
    const list = nestItems(token)
    const isInner: boolean = open !== null && indentOf(list) >= openIndent + step
    if (open && (isInner || (hasInner && list.ordered))) {
      addToItem(open.items.at(-1)!, isInner ? [...spaces, list] : spaces)
      if (!isInner) for (const item of list.items) open.items.push(item)
      open.raw += rawOf([...spaces, list])
      hasInner = true
      spaces = []
      continue
    }
    close()
    nested.push(list)
    if (!list.ordered) continue
    open = list
    openIndent = indentOf(list)
  }
  close()
  return nested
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
  // The parser counts the line break behind the last one to the list alone.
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
