import { Parser } from 'htmlparser2'
import { decodeEntities } from './decode-entities.ts'
import type { TreeBuilder } from './tree-builder.ts'

/** Characters. Longer tags aren't remembered, as hardly any is met again. */
const longestKnownTag = 200
/** Open elements. The parser for unusual tags goes through all of them each time, so it ends there. */
const maximalOpenCount = 1000

const slash = '/'.charCodeAt(0)
const question = '?'.charCodeAt(0)
const exclamation = '!'.charCodeAt(0)
const tagEnd = '>'.charCodeAt(0)

const tagName = /[^ \t\n\r\f/>]+/y
const attribute =
  /[ \t\n\r\f]+([^ \t\n\r\f/>="'<]+)[ \t\n\r\f]*=[ \t\n\r\f]*(?:"([^"]*)"|'([^']*)')/y
const restOfTag = /[ \t\n\r\f]*(\/?)>/y
const commentEnd = /--!?>/g

/**
 * Hands the tags and texts of an XML text to a builder, up to the first tag at or after `limit`, or until the builder
 * is full. Gives the place behind the last one. Programs write the same few tags over and over, in one way: those are
 * known by their text. From the first unusual tag on, a slower parser goes on that takes whatever it gets.
 */
export function scanXml(text: string, builder: TreeBuilder, limit = text.length): number {
  let at = 0
  while (at < limit && !builder.isFull) {
    const start = text.indexOf('<', at)
    if (start === -1) return text.length
    if (start > at) builder.addText(decodeEntities(text.slice(at, start)))
    const sign = text.charCodeAt(start + 1)
    let end: number
    if (sign === slash) end = closeElement(text, start, builder)
    else if (sign === exclamation) end = passRemark(text, start, builder)
    else if (sign === question) end = behind(text, '?>', start + 2)
    else end = openElement(text, start, builder)
    if (end === unusual) return goOnTolerantly(text, start, builder, limit)
    at = end
  }
  return at
}

const unusual = -1

/** The place behind the next `end`, or that where the text ends if there is none. */
function behind(text: string, end: string, from: number): number {
  const at = text.indexOf(end, from)
  return at === -1 ? text.length : at + end.length
}

function closeElement(text: string, start: number, builder: TreeBuilder): number {
  const name = builder.openTags.at(-1)
  if (name === undefined) return unusual
  const end = start + 2 + name.length
  if (!text.startsWith(name, start + 2) || text.charCodeAt(end) !== tagEnd) return unusual
  builder.close()
  return end + 1
}

function passRemark(text: string, start: number, builder: TreeBuilder): number {
  if (text.startsWith('<!--', start)) {
    commentEnd.lastIndex = start + '<!--'.length
    return commentEnd.test(text) ? commentEnd.lastIndex : text.length
  }
  if (!text.startsWith('<![CDATA[', start)) return unusual
  const first = start + '<![CDATA['.length
  const end = behind(text, ']]>', first)
  if (text.endsWith(']]>', end)) builder.addText(text.slice(first, end - ']]>'.length))
  return end
}

function openElement(text: string, start: number, builder: TreeBuilder): number {
  const first = text.indexOf('>', start)
  const isShort = first !== -1 && first - start < longestKnownTag
  const tag = isShort ? text.slice(start, first) : undefined
  if (tag !== undefined && builder.openKnown(tag)) {
    if (text.charCodeAt(first - 1) === slash) builder.close()
    return first + 1
  }

  tagName.lastIndex = start + 1
  const name = tagName.exec(text)?.[0]
  if (!name) return unusual
  let end = tagName.lastIndex
  const attributes: Record<string, string> = {}
  attribute.lastIndex = end
  for (let found = attribute.exec(text); found; found = attribute.exec(text)) {
    const [, key, double, single] = found
    const value = double ?? single!
    builder.countAttribute()
    if (!Object.hasOwn(attributes, key!)) attributes[key!] = decodeEntities(value)
    end = attribute.lastIndex
  }
  restOfTag.lastIndex = end
  const rest = restOfTag.exec(text)
  if (!rest) return unusual
  end = restOfTag.lastIndex
  builder.open(name, attributes, end === first + 1 ? tag : undefined)
  if (rest[1]) builder.close()
  return end
}

/**
 * Takes tags as browsers do: without quotes, in a wrong order, or closed by none. What follows too deep a nesting is lost,
 * as if the text were cut off there.
 */
function goOnTolerantly(text: string, start: number, builder: TreeBuilder, limit: number): number {
  const isTooDeep = () => builder.openTags.length > maximalOpenCount
  if (isTooDeep()) return limit
  // The parser must know which elements are open, so it gets their tags first. The builder has opened them already.
  const around = builder.openTags.map(name => `<${name}>`).join('')
  let isRest = false
  const parser = new Parser(
    {
      onopentag(name, attributes) {
        if (!isRest) return
        builder.open(name, attributes)
        if (isTooDeep()) parser.pause()
      },
      onattribute: () => builder.countAttribute(),
      onclosetag() {
        builder.close()
        if (builder.isFull) parser.pause()
      },
      ontext: words => builder.addText(words),
      onprocessinginstruction: (name, words) => builder.checkInstruction(name, words),
    },
    { xmlMode: true },
  )
  parser.write(around)
  isRest = true
  parser.write(text.slice(start, limit))
  return builder.isFull ? start + parser.endIndex + 1 - around.length : limit
}
