/*
 * Turns the text of a content expression into its elements, in the order written. One sticky
 * pattern cuts out an element at a time, and its parts are then read into node types, attribute
 * constraints, marks and counts, with names looked up through the owning type. Each element is
 * checked against those before it, so that matching can later go forward without trying
 * alternatives. Text that can't be read or names something unknown throws, and no partial list is
 * returned.
 */
import type { AttrValues } from '../attrs/attr-values.ts'
import type { MarkType } from '../marks/mark-type.ts'
import type { NodeType } from '../schema/node-type.ts'
import { AttrReference, type ContentCount, ContentElement, unbounded } from './content-element.ts'

/*
 * An element is a name, or several in parentheses, followed at once by what it asks of the children:
 *
 *   (paragraph | table)   [level=1,kind=.kind]   <strong em>   {2,}
 *    types or groups       attributes             marks         how many
 *
 * Without marks the children have none, and `<_>` allows all. Without a number there is exactly one.
 */
const elementPattern = new RegExp(
  [
    String.raw`(?<head>\w+|\(\s*\w+(?:\s*\|\s*\w+)*\s*\))`,
    String.raw`(?:\[(?<attrs>[^\]]*)\])?`,
    String.raw`(?:<\s*(?<marks>\w+(?:\s+\w+)*)\s*>)?`,
    String.raw`(?<repeat>[+*?]|\{\s*(?:\d+|\.\w+)\s*(?:,\s*(?:\d+|\.\w+)?\s*)?\})?`,
  ].join(''),
  'y',
)
const attrPattern = /^(?<name>\w+)=(?<value>\w+|"(?:\\.|[^"\\])*"|\.\w+)$/

type ElementParts = Readonly<Partial<Record<'head' | 'attrs' | 'marks' | 'repeat', string>>>

export function parseElements(owner: NodeType, text: string): ContentElement[] {
  const elements: ContentElement[] = []
  let offset = skipSpace(text, 0)
  while (offset < text.length) {
    // The pattern is shared and matches only at lastIndex, so this must be set each round and read
    // again below before the next exec. A head is required, so each match moves the offset on.
    elementPattern.lastIndex = offset
    const match = elementPattern.exec(text)
    if (!match) throw new SyntaxError(`Invalid content expression '${text}' at ${offset}`)

    const element = readElement(owner, match.groups as ElementParts)
    // The first element is checked against itself, which catches a mix inside one pair of
    // parentheses.
    checkSameKind(elements[0] ?? element, element)
    checkUnambiguous(elements, element, text)
    elements.push(element)
    offset = skipSpace(text, elementPattern.lastIndex)
  }
  return elements
}

function skipSpace(text: string, from: number): number {
  let offset = from
  while (offset < text.length && /\s/.test(text[offset]!)) offset++
  return offset
}

function readElement(owner: NodeType, { head = '', attrs, marks, repeat }: ElementParts) {
  const nodeTypes = readTypes(owner, head)
  const constraints = attrs === undefined ? undefined : readAttrs(owner, attrs)
  const [min, max] = readRepeat(owner, repeat)
  // A reference as the minimum counts as required, since its value is known only per node.
  // Checking the first type is enough, because fillers are made from that one.
  if (min !== 0 && nodeTypes[0]?.isAttrsRequired(constraints)) {
    throw new SyntaxError(
      `Node type ${head} in type ${owner.name} is required, but has non-optional attributes`,
    )
  }
  return new ContentElement(nodeTypes, constraints, readMarks(owner, marks), min, max)
}

function readTypes({ schema }: NodeType, head: string): NodeType[] {
  const types = new Set<NodeType>()
  for (const name of head.match(/\w+/g) ?? []) {
    // A type wins over a group of the same name. The set drops repeats but keeps the order, which
    // matters because the first type becomes the filler and the default.
    const type = schema.maybeNodeType(name)
    const found = type ? [type] : schema.groups[name]
    if (!found) throw new SyntaxError(`Node type or group '${name}' does not exist`)
    for (const member of found) types.add(member)
  }
  return [...types]
}

function readAttrs(owner: NodeType, text: string): AttrValues {
  const attrs: Record<string, unknown> = {}
  // Empty brackets give one empty part, which is refused.
  for (const part of text.split(',')) {
    const match = attrPattern.exec(part.trim())
    if (!match) throw new SyntaxError(`Invalid attribute syntax: ${part.trim()}`)
    const { name = '', value = '' } = match.groups ?? {}
    attrs[name] = readValue(owner, value)
  }
  return attrs
}

function readValue(owner: NodeType, text: string): unknown {
  if (!text.startsWith('.')) return JSON.parse(text)
  const name = text.slice(1)
  if (Object.hasOwn(owner.attrs, name)) return new AttrReference(name)
  throw new SyntaxError(`Node type ${owner.name} has no attribute ${name}`)
}

function readMarks({ schema }: NodeType, names: string | undefined): boolean | MarkType[] {
  if (names === undefined) return false
  if (names === '_') return true
  return names.split(/\s+/).map(name => {
    const type = schema.maybeMarkType(name)
    if (!type) throw new SyntaxError(`Unknown mark type: '${name}'`)
    return type
  })
}

function readRepeat(owner: NodeType, repeat: string | undefined): [ContentCount, ContentCount] {
  if (!repeat) return [1, 1]
  if (repeat === '+') return [1, unbounded]
  if (repeat === '*') return [0, unbounded]
  if (repeat === '?') return [0, 1]

  const [first = '', second] = repeat.slice(1, -1).split(',')
  const min = readCount(owner, first)
  // '{2}' gives [2, 2] and '{2,}' gives [2, unbounded]. For '{.count}' both ends are the same
  // object, so min === max holds and the count is treated as fixed.
  const max = second === undefined ? min : second.trim() ? readCount(owner, second) : unbounded
  // Referenced counts have no value yet, so only two plain numbers are checked for their order.
  const isInvalid = max === 0 || (typeof min === 'number' && typeof max === 'number' && min > max)
  if (isInvalid) throw new SyntaxError(`Invalid repeat count in '${repeat}'`)
  return [min, max]
}

function readCount(owner: NodeType, text: string): ContentCount {
  const value = readValue(owner, text.trim())
  return value instanceof AttrReference ? value : Number(value)
}

function checkSameKind(first: ContentElement, element: ContentElement): void {
  const isInline = first.nodeTypes[0]?.isInline
  if (element.nodeTypes.some(type => type.isInline !== isInline)) {
    throw new SyntaxError('Mixing inline and block content in a single node')
  }
}

/** A child must never fit two elements that could both be next. */
function checkUnambiguous(
  before: readonly ContentElement[],
  element: ContentElement,
  text: string,
): void {
  // Goes back from the nearest element, on a copy because reversing in place would reorder the
  // result.
  for (const previous of [...before].reverse()) {
    // A fixed count is full before the next element starts, so 'a{2} a' passes, while in 'a* b? a'
    // an a could belong to either end.
    if (previous.min !== previous.max && previous.overlaps(element)) {
      throw new SyntaxError(
        `Possibly ambiguous overlapping adjacent content expressions in '${text}'`,
      )
    }
    // A required element in between keeps the earlier ones apart, as b does in 'a* b a'.
    if (previous.min !== 0) return
  }
}
