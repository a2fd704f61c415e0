import { Parser } from 'htmlparser2'

interface OpenElement {
  readonly name: string
  /** where its tag begins */
  readonly start: number
  /** whether it is in the new markup */
  readonly isKept: boolean
}

/** No text that is meant to be read goes deeper. */
const deepestElement = 100
/** Of one element: browsers compare each attribute with all before it. */
const mostAttributes = 100

/** Elements that browsers open again in every further block when a text leaves them open. */
const formatting = new Set('a b big code em font i nobr s small strike strong tt u'.split(' '))
/** Formatting elements that a text may leave open. People forget to end one or two. */
const mostUnclosed = 10

/**
 * Markup whose elements end within those around them, and stand no deeper in each other than a text needs:
 * browsers make millions of elements of a few thousand that never end. Ordinary markup stays as it is.
 */
export function boundMarkup(markup: string): string {
  const parts: string[] = []
  const open: OpenElement[] = []
  let done = 0
  let unclosedCount = 0
  let isDeep = false
  let isCrowded = false

  const parser = new Parser(
    {
      onopentag(name, attributes, isImplied) {
        const { startIndex, endIndex } = parser
        const isKept = open.length < deepestElement && !isImplied
        isDeep ||= open.length >= deepestElement
        open.push({ name, start: startIndex, isKept })
        if (isImplied) return
        const hasTooMany = isKept && Object.keys(attributes).length > mostAttributes
        isCrowded ||= hasTooMany
        parts.push(markup.slice(done, isKept && !hasTooMany ? endIndex + 1 : startIndex))
        if (hasTooMany) parts.push(`<${name}>`)
        done = endIndex + 1
      },
      onclosetag(name, isImplied) {
        const closed = open.pop()
        const { startIndex, endIndex } = parser
        // An element without an end tag, such as a line break
        if (!closed || (isImplied && closed.start === startIndex)) return
        if (isImplied && formatting.has(name)) unclosedCount += 1
        parts.push(markup.slice(done, Math.max(done, startIndex)))
        if (closed.isKept) parts.push(`</${name}>`)
        done = Math.max(done, isImplied ? startIndex : endIndex + 1)
      },
    },
    { decodeEntities: false },
  )
  parser.write(markup)
  parser.end()
  const isHeavy = isDeep || isCrowded || unclosedCount > mostUnclosed
  return isHeavy ? parts.join('') + markup.slice(done) : markup
}
