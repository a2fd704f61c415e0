/*
 * Checks how styles inherit, by parsing small style documents and asking `OdfStyles` for what a
 * style ends up with. One shared chain of three styles over a family default shows the order of
 * lookup. A table of cases then builds a parent and a child each time, to tell what is handed on
 * from what stays with the parent. The last case calls `overlay` directly.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../xml/parse-xml.ts'
import { OdfStyles } from './odf-styles.ts'
import { overlay } from './properties.ts'

/**
 * An empty `parent` ends the chain, as `OdfStyles` takes an empty parent name for none.
 */
const style = (name: string, parent: string, attributes: string, properties: string) =>
  `<style:style style:name="${name}" style:parent-style-name="${parent}" style:family="paragraph" ${attributes}><style:paragraph-properties ${properties}/></style:style>`

const styles = new OdfStyles([
  parseXml(
    `<office:document-styles><office:styles>
      <style:default-style style:family="paragraph"><style:paragraph-properties fo:orphans="2" fo:widows="2"><style:tab-stops/></style:paragraph-properties></style:default-style>
      ${style('Base', '', 'style:master-page-name="Left" style:list-style-name="L"', 'fo:orphans="3" fo:keep-with-next="always"')}
      ${style('Middle', 'Base', 'style:list-style-name=""', 'fo:keep-with-next="auto"')}
      ${style('Own', 'Middle', '', 'fo:text-align="end"')}
    </office:styles></office:document-styles>`,
  ),
])

it('looks up all that a style says in itself, its parents and what holds for its family', () => {
  // Each name is settled one level further up: "end" by Own, "auto" by Middle over Base's
  // "always", "3" by Base over the default's "2", and "2" by the default alone.
  const names = ['fo:text-align', 'fo:keep-with-next', 'fo:orphans', 'fo:widows']
  const properties = styles.propertiesOf('paragraph', 'Own')
  expect(names.map(name => properties.get(name))).toEqual(['end', 'auto', '3', '2'])
  // Own has paragraph properties but no tab stops in them, so the search must go on past a path
  // that matches only halfway.
  const path = ['style:paragraph-properties', 'style:tab-stops']
  expect(styles.findIn('paragraph', 'Own', path)).toBeDefined()
  const attributes = ['style:master-page-name', 'style:list-style-name', 'style:data-style-name']
  const found = attributes.map(name => styles.attributeOf('paragraph', 'Own', name))
  // An empty name takes back that of a parent.
  expect(found).toEqual(['Left', '', undefined])
})

it.each([
  // It would make a numbered heading of each style that was made from one.
  ['the level of a heading', 'style:default-outline-level="1"', '', false],
  ['looks that cells have on a condition', '', '<style:map/>', false],
  ['a list', 'style:list-style-name="L"', '', true],
  ['the pages that begin with it', 'style:master-page-name="M"', '', true],
  ['the format of numbers', 'style:data-style-name="N"', '', true],
  ['the format of shares', 'style:percentage-data-style-name="N"', '', true],
])('takes over from its parent %s (%s%s): %s', (_, attribute, child, isHandedOn) => {
  // `rest` has to close the opening tag itself, so that a child element can follow the attributes.
  const made = (name: string, rest: string) =>
    `<style:style style:name="${name}" style:family="paragraph" ${rest}</style:style>`
  const own = new OdfStyles([
    parseXml(
      `<office:document-styles><office:styles>${made('Parent', `${attribute}>${child}`)}${made('Child', 'style:parent-style-name="Parent">')}</office:styles></office:document-styles>`,
    ),
  ])
  const find = (name: string) =>
    attribute
      ? own.attributeOf('paragraph', name, attribute.split('=')[0]!)
      : own.findIn('paragraph', name, ['style:map'])
  // The parent is asked too, so that a missing value in the child can't come from a mistake in the
  // markup.
  expect([find('Parent') !== undefined, find('Child') !== undefined]).toEqual([true, isHandedOn])
})

it('ends by small capitals what a parent says of large ones', () => {
  const letters = overlay(
    new Map([['fo:text-transform', 'uppercase']]),
    new Map([['fo:font-variant', 'small-caps']]),
  )
  expect([...letters.keys()]).toEqual(['fo:font-variant'])
})
