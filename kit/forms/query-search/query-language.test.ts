/*
 * Checks the query language from typed text to tree, markup, stored form and hints, with one small
 * grammar in place of a host. Most cases send a text through `blocksOf`, which splits it into
 * tokens, makes blocks of them and gives these their roles. The results are then compared in short
 * written forms: a tree as nested calls, markup as its plain text, blocks as their types. The
 * caret cases hand in a made-up place, so they need no real selection in the page.
 */
import { describe, expect, it } from 'vitest'
import { AbstractBlockFactory } from './block-factory.ts'
import type { Block } from './blocks.ts'
import { Selection } from './caret.ts'
import { Operator, Value } from './clause-blocks.ts'
import { Grammar } from './grammar.ts'
import { HintHandler } from './hints.ts'
import { splitListText } from './list-text.ts'
import { DSLProcessor, type ParseResult, type QueryNode } from './query-processor.ts'
import { listSuggestions } from './suggestion-rows.ts'
import { parseTokens } from './tokenizer.ts'

const word = (title: string, value = title) => ({ title, value })
/**
 * The values differ from the titles, so a case can tell which of the two it got. The titles hold
 * what is hard in a list: a blank, the delimiter and a quotation mark.
 */
const states = [
  word('open', 'o'),
  word('closed', 'c'),
  word('on hold', 'h'),
  word('late, but open', 'l'),
  word('5"', 'five'),
]

const grammar = new Grammar(
  [...'abcd'].map(title => word(title)).concat(word('status'), word('kind')),
  ({ text }) => {
    // It doesn't offer "=", so completing a clause can't simply fall back on the default operator.
    if (text === 'kind') return [word('is not')]
    return text === 'status' ? [word('='), word('in')] : [word('=')]
  },
  ({ relativeCategory, text }) => {
    if (relativeCategory.text !== 'status') return 'string'
    // Both forms of an answer are in use: "in" names its type and takes a list, while "=" just
    // gets the options.
    return text === 'in' ? { type: 'multiple', info: { validValues: states } } : states
  },
)
const factory = new AbstractBlockFactory(grammar)
/**
 * A word without a clause is sought in "keyword", which isn't among the categories above.
 */
const processor = new DSLProcessor(
  grammar,
  { category: 'keyword', operator: '=', conjunction: 'and' },
  { conjunctionType: 'and' },
)

const blocksOf = (text: string) =>
  grammar.transformBlocks(factory.generateBlocksByTokens(parseTokens(text)))
/**
 * Parsing drops the tags and decodes the entities; blanks that don't break are compared as usual
 * ones.
 */
const textOf = (html: string) =>
  new DOMParser().parseFromString(html, 'text/html').body.textContent?.replaceAll('\u00A0', ' ')
const kinds = (text: string) => blocksOf(text).flatMap(({ type }) => (type === 'empty' ? [] : type))

/**
 * Tells three outcomes apart: no result at all, a result without a block for an empty query, and a
 * tree, written as operator(left, right) down to the plain words.
 */
function write(result: ParseResult | QueryNode | undefined): string {
  if (!result) return 'no sense'
  const { block, left, right } = result as Partial<QueryNode>
  if (!block) return 'nothing'
  return left ? `${block.text}(${write(left)}, ${write(right)})` : block.pureText()
}

// "and" binds closer than "or" unless brackets say otherwise, and equals are grouped from the
// left. A closing bracket too many is passed over, but one that is missing spoils the query.
it.each([
  ['a = x or b = y and d = z', 'or(=(a, x), and(=(b, y), =(d, z)))'],
  ['( a = x or b = y ) and d = z', 'and(or(=(a, x), =(b, y)), =(d, z))'],
  ['a = 1 and b = 2 and c = 3', 'and(and(=(a, 1), =(b, 2)), =(c, 3))'],
  ['', 'nothing'],
  ['a', 'no sense'],
  ['a = 1 and', 'no sense'],
  ['( a = 1', 'no sense'],
  ['a = 1 )', '=(a, 1)'],
  ['foo bar', 'and(=(keyword, foo), =(keyword, bar))'],
  ['a = 1 foo', 'and(=(a, 1), =(keyword, foo))'],
])('makes a tree of "%s"', (text, tree) => {
  expect(write(processor.parse(blocksOf(text)))).toBe(tree)
})

// In "a = a And b" the second "a" is a value in spite of its name, and "And" joins nothing because
// of its capital. A single item that isn't known, such as "lost", leaves the whole list a plain
// word.
it.each([
  ['status = open', ['category', 'operator', 'value']],
  ['status = pending', ['category', 'operator', 'block']],
  ['open', ['block']],
  ['a = a And b', ['category', 'operator', 'value', 'block', 'category']],
  ['a and', ['category', 'block']],
  ['( ( a = 1 ) )', ['bracket', 'bracket', 'category', 'operator', 'value', 'bracket', 'bracket']],
  ['status in [open, "on hold"]', ['category', 'operator', 'value']],
  ['status in ["late, but open", open]', ['category', 'operator', 'value']],
  ['status in [open, lost]', ['category', 'operator', 'block']],
])('knows the words of "%s"', (text, types) => {
  expect(kinds(text)).toEqual(types)
})

// What is added must also read back as one word, hence the quotes around "is not".
it.each([
  ['status open', 'status = open '],
  ['a = 1 b = 2', 'a = 1 and b = 2 '],
  ['kind x', 'kind "is not" x '],
])('completes "%s"', (text, completed) => {
  const patched = processor.patchMissingBlocks(blocksOf(text))
  expect(textOf(factory.toHtml(patched))).toBe(completed)
})

it('reads its own markup back, whatever the texts and values are', () => {
  const area = document.createElement('div')
  // Each text would be spoilt by a careless step: entities decoded twice, "$&" taken as a pattern
  // by `replace`, tags becoming elements, or half a surrogate pair, on which `encodeURIComponent`
  // throws.
  const texts = ['a = "R&amp;D"', 'a = a&quot;b', 'a = $&', 'a = <b>x</b>', 'a = \uD800']
  for (const text of texts) {
    area.innerHTML = factory.toHtml(blocksOf(text))
    const read = factory.createBlocks(area)
    expect(area.querySelector('b')).toBeNull()
    expect(read.map(({ type }) => type)).toEqual(blocksOf(text).map(({ type }) => type))
    expect(read.at(-1)?.value).toBe(blocksOf(text).at(-1)?.value)
  }
})

// The empty item between the delimiters adds nothing to the value, yet doesn't make the list
// invalid.
it('keeps the values of a list through its markup, and while an item is still empty', () => {
  const area = document.createElement('div')
  area.innerHTML = factory.toHtml(blocksOf('status in [open, , "on hold"]'))
  const value = factory.createBlocks(area).at(-1)
  expect([value instanceof Value, value?.value]).toEqual([true, ['o', 'h']])
})

it.each([
  { chosen: 'status = open', typed: 'closed', value: 'c' },
  { chosen: 'status in [open, ]', typed: '[open, closed]', value: ['o', 'c'] },
])('takes "$typed" for what it says, typed over "$chosen"', ({ chosen, typed, value }) => {
  const area = document.createElement('div')
  area.innerHTML = factory.toHtml(blocksOf(chosen))
  // Only the content changes, as when someone types; the attributes of the element stay as they
  // were for the earlier choice.
  area.lastElementChild!.textContent = typed
  expect(factory.createBlocks(area).at(-1)?.value).toEqual(value)
})

it('finds the item of a list at a place in its text', () => {
  const list = blocksOf('[ab, cd]')[0]!
  // Offset 2 is after "[a", so one letter into item 0; 5 is where "cd" begins, and 8, after the
  // bracket, still counts from there. Past the end, at 9, the place is -1.
  expect([2, 5, 8, 9].map(offset => list.findMultipleTextIndex(offset))).toEqual([
    [0, 1],
    [1, 0],
    [1, 3],
    [0, -1],
  ])
})

// The marks stay on the items. A delimiter at the end leaves an empty item after it, and a mark
// that isn't closed takes all the rest.
it.each([
  ['["Lovelace, Ada", Grace]', ['"Lovelace, Ada"', 'Grace']],
  ['[5", b, 7", ]', ['5"', 'b', '7"', '']],
  ['[a, "Lovelace, A]', ['a', '"Lovelace, A']],
])('finds the items of %s', (text, items) => {
  expect(splitListText(text)).toEqual(items)
})

// The mark in 5" belongs to the title, whereas those around "open" only enclose it.
it('knows the items of a list, also by titles with quotation marks', () => {
  const [value] = blocksOf('status in [5", "on hold", "open"]').slice(-1)
  expect(value).toMatchObject({ type: 'value', value: ['five', 'h', 'o'] })
})

// The brief form keeps the value "o", not the title, so reading it back has to ask the grammar for
// "open". Blanks are stored as blocks of their own.
it('stores a query in brief and reads it back, as far as the host still knows it', () => {
  const stored = factory.toBrieflyBlocks(blocksOf('status = open'))
  expect(stored.map(({ value }) => value)).toEqual(['status', ' ', '=', ' ', 'o'])
  const read = factory.createBlocksByBrieflyBlocks(stored)
  expect(read.map(block => block.pureText()).join('')).toBe('status = open')
  const lost = factory.createBlocksByBrieflyBlocks([{ type: 'category', value: 'gone' }])
  expect(lost[0]?.type).toBe('unknown')
})

describe('what is chosen at the caret', () => {
  const area = document.createElement('div')
  const selection = new Selection(area)
  const at = (blocks: readonly Block[], index: number, offset: number) => [
    { block: blocks[index]!, offset, covered: false, overlappedBlock: undefined },
  ]

  // A "|" in the suffix says where the caret goes and is taken out: "= " and one quotation mark
  // make 3. The "|" in the query itself is just a letter. Without a suffix, a blank follows and
  // the caret stands after it.
  it.each([
    { typed: 'ti', index: 0, offset: 2, text: 'title', result: 'title ', caretPos: 6 },
    { typed: 'x|y ti', index: 2, offset: 2, text: 'title', result: 'x|y title ', caretPos: 10 },
    { typed: 'a', index: 0, offset: 1, text: '=', suffix: '"|"', result: '= ""', caretPos: 3 },
    { typed: 'a', index: 0, offset: 1, text: '=', suffix: 'x', result: '= x', caretPos: 3 },
    { typed: 'a', index: 0, offset: 1, text: '&lt;i>', result: '<i> ', caretPos: 4 },
  ])('replaces "$typed" by $text', ({ typed, index, offset, text, suffix, result, caretPos }) => {
    const blocks = blocksOf(typed)
    const infos = at(blocks, index, offset)
    const replaced = selection.replaceTextByBlocks(text, area, infos, blocks, suffix, 'none')
    expect([textOf(replaced.html), replaced.caretPos]).toEqual([result, caretPos])
  })

  // After the last item a delimiter is added, with the caret behind it: "status in " is 10 long
  // and "[open, " 7, which makes 17. Where another item follows already, the caret stays right
  // after the new one, at 10 + 5.
  it.each([
    { typed: 'status in op', offset: 2, result: 'status in [open, ]', caretPos: 17 },
    {
      typed: 'status in [closed, ]',
      offset: 9,
      result: 'status in [closed, open, ]',
      caretPos: 25,
    },
    {
      typed: 'status in [cl, closed]',
      offset: 2,
      result: 'status in [open, closed]',
      caretPos: 15,
    },
  ])('puts a value into the list "$typed"', ({ typed, offset, result, caretPos }) => {
    const blocks = blocksOf(typed)
    const infos = at(blocks, blocks.length - 1, offset)
    const chosen = ['open', area, infos, blocks, undefined, 'multiple', 'o'] as const
    const replaced = selection.replaceTextByBlocks(...chosen)
    expect([textOf(replaced.html), replaced.caretPos]).toEqual([result, caretPos])
  })

  // In the blank after "status" the trimmed prefix is empty, so both operators are offered. At the
  // end of "and" the prefix is the whole word, which leaves out "or".
  it.each([
    { typed: 'st', index: 0, offers: ['status'] },
    { typed: 'status ', index: 1, offers: ['=', 'in'] },
    { typed: 'status = o', index: 4, offers: ['open', 'on hold'] },
    { typed: 'a = 1 and', index: 6, offers: ['and'] },
  ])('offers what may follow "$typed"', ({ typed, index, offers }) => {
    const blocks = blocksOf(typed)
    const caret = { getCurrentBlockInfo: () => at(blocks, index, blocks[index]!.length()) }
    const hint = new HintHandler(caret, grammar.categories, {}).shouldHint(blocks)
    expect(hint.data.titles.map(({ display }) => display)).toEqual(offers)
  })
})

it('accepts a date only as it is written in the operator’s format', () => {
  const [category] = blocksOf('a')
  const operator = new Operator('before', category as never)
  // The grammar above has no dates, so the operator gets its type by hand.
  operator.setValidValueTypes({ type: 'date', info: { dateFormat: 'Y-m-d' } })
  const accepts = (text: string) => operator.isValidValueBlock(blocksOf(text)[0]!) !== false
  // Month 13 must be refused, not carried over into the next year as `Date` would do.
  expect(['2024-12-01', '2024-13-01', '1.12.2024'].map(accepts)).toEqual([true, false, false])
})

it('lists groups of equal priority as they come, whatever their names', () => {
  const titleIn = (by: string) => ({
    display: `of ${by}`,
    value: by,
    blockType: 'value',
    grouping: { by },
  })
  // As keys of a plain object, "1" and "2" would come first in rising order, and "__proto__" would
  // set the prototype instead of adding a group.
  const titles = ['new', '2', '1', '__proto__'].map(titleIn)
  const hint = {
    showHint: true,
    type: 'list',
    prefixText: '',
    searchTitle: '',
    data: { titles },
  } as const
  expect(listSuggestions(hint, {}).map(({ value }) => value)).toEqual([
    'new',
    '2',
    '1',
    '__proto__',
  ])
})
