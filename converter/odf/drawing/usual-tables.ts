/*
 * Builds, once on loading, a tree of styles with table templates and the cell styles that they
 * name. A template gives each part of a table a style name, made of a word and a number, and the
 * number picks one of three colours. Those cell styles state only their fill and take the rest
 * from one common parent.
 */
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** By template, the names of its cells' styles, and the colours of plain cells, bands and edges */
const colors: Readonly<Record<string, readonly [cells: string, ...colors: string[]]>> = {
  default: ['gray', 'e6e6e6', 'cccccc', 'b3b3b3'],
  bw: ['bw', 'ffffff', 'e6e6e6', '000000'],
  orange: ['orange', 'ffcc99', 'ff9966', 'ff6633'],
  turquoise: ['turquoise', '47b8b8', '33a3a3', '198a8a'],
  blue: ['blue', '99ccff', '0099ff', '0066cc'],
  sun: ['sun', 'e6e6ff', 'ccccff', '9999ff'],
  earth: ['earth', 'ffffcc', 'ffcc99', 'cc6633'],
  green: ['green', 'ffffcc', '94bd5e', '5c8526'],
  seetang: ['seetang', 'ccffff', '47b8b8', '33a3a3'],
  lightblue: ['lightblue', 'ffffff', 'e6e6ff', '9999cc'],
  yellow: ['yellow', 'ffffcc', 'ffff99', 'ffcc99'],
}

/**
 * Only the common cell style goes without a parent.
 */
const cellStyle = (name: string, children: readonly XmlElement[], parent?: string) =>
  makeElement(
    'style:style',
    { 'style:name': name, 'style:family': 'table-cell', 'style:parent-style-name': parent },
    children,
  )

const paint = (color: string) => ({ 'draw:fill': 'solid', 'draw:fill-color': `#${color}` })

/**
 * Padding, border and font are set here alone; a numbered style such as `gray1` replaces just the
 * fill.
 */
const usualCell = cellStyle('default', [
  makeElement('loext:graphic-properties', {
    ...paint('ccccff'),
    'fo:padding': '0.13cm',
    'fo:padding-left': '0.25cm',
    'fo:padding-right': '0.25cm',
  }),
  makeElement('style:paragraph-properties', { 'fo:border': '0.03pt solid #ffffff' }),
  makeElement('style:text-properties', {
    'fo:font-family': 'Liberation Sans',
    'fo:font-size': '18pt',
    'style:font-size-asian': '18pt',
    'style:font-size-complex': '18pt',
  }),
])

/** By part, the number of its colour. */
const parts = {
  body: 1,
  'odd-rows': 2,
  'odd-columns': 2,
  'first-row': 3,
  'last-row': 3,
  'first-column': 3,
  'last-column': 3,
}

/**
 * The numbers count from 1, as `at + 1` does for the cell styles below, and both must stay in
 * step: the first row of `default` names `gray3`, which is painted b3b3b3. The same element
 * objects go into `usualTables`, since `isUsualTemplate` compares by identity and wouldn't know a
 * copy.
 */
const templates = Object.entries(colors).map(([name, [cells]]) =>
  makeElement(
    'table:table-template',
    { 'table:name': name },
    Object.entries(parts).map(([part, color]) =>
      makeElement(`table:${part}`, { 'table:style-name': `${cells}${color}` }),
    ),
  ),
)

/** Whether only the program has it, and not the file. */
export const isUsualTemplate = (template: XmlElement) => templates.includes(template)

/** The looks of tables that office programs have without the file. */
export const usualTables = makeElement('office:document-styles', {}, [
  makeElement('office:styles', {}, [
    usualCell,
    ...Object.values(colors).flatMap(([cells, ...shades]) =>
      shades.map((color, at) =>
        cellStyle(
          `${cells}${at + 1}`,
          [makeElement('loext:graphic-properties', paint(color))],
          'default',
        ),
      ),
    ),
    ...templates,
  ]),
])
