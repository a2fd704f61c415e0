import { expect, it } from 'vitest'
import { parseXml } from '../xml/parse-xml.ts'
import { OdfStyles, overlay } from './odf-styles.ts'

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
  const names = ['fo:text-align', 'fo:keep-with-next', 'fo:orphans', 'fo:widows']
  const properties = styles.propertiesOf('paragraph', 'Own')
  expect(names.map(name => properties.get(name))).toEqual(['end', 'auto', '3', '2'])
  const path = ['style:paragraph-properties', 'style:tab-stops']
  expect(styles.findIn('paragraph', 'Own', path)).toBeDefined()
  const attributes = ['style:master-page-name', 'style:list-style-name', 'style:data-style-name']
  const found = attributes.map(name => styles.attributeOf('paragraph', 'Own', name))
  // An empty name takes back that of a parent.
  expect(found).toEqual(['Left', '', undefined])
})

it('ends by small capitals what a parent says of large ones', () => {
  const letters = overlay(
    new Map([['fo:text-transform', 'uppercase']]),
    new Map([['fo:font-variant', 'small-caps']]),
  )
  expect([...letters.keys()]).toEqual(['fo:font-variant'])
})
