import { chunk } from 'es-toolkit'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'

/** How letters look (`w:rPr`) */
export type Look = XmlElement | undefined

/** What stands in a command's brackets. */
export interface Content {
  readonly all: readonly XmlElement[]
  /** `all`, cut at the separators */
  readonly parts: readonly (readonly XmlElement[])[]
}

/** What a command says before its brackets: "\lc\{" is `lc` with "{", "\co3" is `co` with "3". */
export type Options = ReadonlyMap<string, string>

type Command = (content: Content, options: Options, look: Look) => readonly XmlElement[]

/** What the commands of an `EQ` field are in modern equations, by their letter. */
export const equationCommands: ReadonlyMap<string, Command> = new Map<string, Command>([
  ['a', makeArray],
  ['b', makeBrackets],
  // Moves what follows by some points, and has nothing in its brackets.
  ['d', ({ all }) => all],
  ['f', makeFraction],
  ['i', makeSum],
  // A list, which is shown with its commas.
  ['l', ({ all }) => all],
  ['o', makeOverstrike],
  ['r', makeRoot],
  ['s', makeIndices],
  ['x', makeFrame],
])

/** An element with its properties (`m:…Pr`), and signs that look like the command's letter. */
function make(
  name: string,
  look: Look,
  properties: readonly (XmlElement | undefined)[],
  inner: readonly XmlElement[],
): XmlElement {
  const signs = makeElement('m:ctrlPr', {}, [look])
  return makeElement(name, {}, [makeElement(`${name}Pr`, {}, [...properties, signs]), ...inner])
}

const property = (name: string, value: string | number) => makeElement(name, { 'm:val': value })

/** An element without properties, such as a cell or a numerator. */
const plain = (name: string, inner: readonly XmlElement[] = []) => makeElement(name, {}, inner)

function sideOf(options: Options): string {
  if (options.has('al')) return 'left'
  return options.has('ar') ? 'right' : 'center'
}

function makeArray({ parts }: Content, options: Options, look: Look): XmlElement[] {
  const columns = Math.max(1, wholeNumber(options.get('co')) ?? 1)
  const column = [property('m:count', columns), property('m:mcJc', sideOf(options))]
  const cells = parts.map(content => plain('m:e', content))
  const rows = chunk(cells, columns).map(inner => plain('m:mr', inner))
  return [make('m:m', look, [plain('m:mcs', [make('m:mc', look, column, [])])], rows)]
}

const otherBrackets: Readonly<Record<string, string>> = { '(': ')', '[': ']', '{': '}', '<': '>' }

/** Where only one side is named, the other has no bracket. Where none is, both have round ones. */
function makeBrackets({ all }: Content, options: Options, look: Look): XmlElement[] {
  const both = options.get('bc')
  const isNamed = options.has('lc') || options.has('rc')
  const usual = both ?? (isNamed ? '' : '(')
  const signs = [
    property('m:begChr', options.get('lc') ?? usual),
    property('m:endChr', options.get('rc') ?? otherBrackets[usual] ?? usual),
  ]
  return [make('m:d', look, signs, [plain('m:e', all)])]
}

function makeFraction({ parts }: Content, _options: Options, look: Look): XmlElement[] {
  return [make('m:f', look, [], [plain('m:num', parts[0]), plain('m:den', parts[1])])]
}

function makeSum({ parts }: Content, options: Options, look: Look): XmlElement[] {
  const named = options.get('fc') ?? options.get('vc')
  const sign = named ?? (options.has('su') ? '∑' : options.has('pr') ? '∏' : '∫')
  const place = options.has('in') ? 'subSup' : 'undOvr'
  const [from, to, inside] = parts
  const inner = [plain('m:sub', from), plain('m:sup', to), plain('m:e', inside)]
  return [make('m:nary', look, [property('m:chr', sign), property('m:limLoc', place)], inner)]
}

/** Modern equations can't lay signs over each other: `m:overstrike` is our own, and known to who draws them. */
function makeOverstrike({ parts }: Content, options: Options, look: Look): XmlElement[] {
  const layers = parts.map(content => plain('m:e', content))
  return [make('m:overstrike', look, [property('m:mcJc', sideOf(options))], layers)]
}

function makeRoot({ parts }: Content, _options: Options, look: Look): XmlElement[] {
  const [degree, inside] = parts.length > 1 ? parts : [undefined, parts[0]]
  const square = degree ? undefined : property('m:degHide', 1)
  return [make('m:rad', look, [square], [plain('m:deg', degree), plain('m:e', inside)])]
}

/** Of several, the first stands above the line and the next one below. */
function makeIndices({ parts }: Content, options: Options, look: Look): XmlElement[] {
  const [above, below] = options.has('do') && parts.length === 1 ? [undefined, parts[0]] : parts
  return [make('m:sSubSup', look, [], [plain('m:e'), plain('m:sub', below), plain('m:sup', above)])]
}

const sides: readonly (readonly [option: string, property: string])[] = [
  ['to', 'm:hideTop'],
  ['bo', 'm:hideBot'],
  ['le', 'm:hideLeft'],
  ['ri', 'm:hideRight'],
]

/** All around, unless some sides are named. */
function makeFrame({ all }: Content, options: Options, look: Look): XmlElement[] {
  const isOpen = sides.some(([option]) => options.has(option))
  const hidden = sides.filter(([option]) => isOpen && !options.has(option))
  const properties = hidden.map(([, name]) => property(name, 1))
  return [make('m:borderBox', look, properties, [plain('m:e', all)])]
}
