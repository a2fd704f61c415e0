import { expect, it } from 'vitest'
import type { NodeJson } from '../document-json.ts'
import { convertBody } from '../docx/testing/convert-body.ts'
import { markedSize } from '../fonts/size-mark.ts'

const halfSize = `<a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="476250"/>
  <a:chOff x="0" y="0"/><a:chExt cx="1905000" cy="952500"/></a:xfrm>`
const outline = `<a:xfrm><a:off x="0" y="0"/><a:ext cx="1905000" cy="952500"/></a:xfrm>
  <a:prstGeom prst="rect"/>`
const frame = (graphic: string) =>
  `<w:drawing><wp:inline><wp:extent cx="952500" cy="476250"/><a:graphic><a:graphicData>${graphic}
  </a:graphicData></a:graphic></wp:inline></w:drawing>`

const fromSlides = frame(`<lc:lockedCanvas><a:grpSpPr>${halfSize}</a:grpSpPr><a:sp>
  <a:spPr>${outline}</a:spPr><a:txSp><a:txBody><a:bodyPr lIns="190500"/><a:p><a:r>
  <a:rPr sz="1600"/><a:t>Planning</a:t></a:r></a:p></a:txBody></a:txSp></a:sp></lc:lockedCanvas>`)

const group = frame(`<wpg:wgp><wpg:grpSpPr>${halfSize}</wpg:grpSpPr><wps:wsp>
  <wps:spPr>${outline}</wps:spPr><wps:txbx><w:txbxContent><w:p>
  <w:pPr><w:spacing w:before="300"/><w:ind w:left="600"/></w:pPr>
  <w:r><w:rPr><w:sz w:val="32"/></w:rPr><w:t>Planning</w:t></w:r>
  </w:p></w:txbxContent></wps:txbx><wps:bodyPr lIns="190500"/></wps:wsp></wpg:wgp>`)
const alternates = (standIn: string) => `<mc:AlternateContent>
  <mc:Choice Requires="wpg">${group}</mc:Choice><mc:Fallback>${standIn}</mc:Fallback></mc:AlternateContent>`

const readText = (drawing: string) => {
  const { data } = convertBody(`<w:p><w:r>${drawing}</w:r></w:p>`).content
  const box = findBox(data)!
  const { attrs, content } = box.content![0]!
  return {
    size: markedSize(content![0]!.marks),
    inset: box.attrs!.lIns,
    above: attrs!.paddingTop,
    indent: attrs!.indentLeft,
  }
}

const findBox = (node: NodeJson): NodeJson | undefined =>
  node.type === 'text_box' ? node : node.content?.map(findBox).find(Boolean)

it('makes text smaller with a drawing that was copied from slides, or comes from an online editor', () => {
  expect(readText(fromSlides)).toMatchObject({ size: 8, inset: 10 })
  const picture = frame('<pic:pic/>')
  expect(readText(alternates(picture))).toEqual({ size: 8, inset: 10, above: 10, indent: 20 })
})

it('keeps the size of text in the groups of office programs', () => {
  const older = '<w:pict><v:group/></w:pict>'
  expect(readText(alternates(older))).toEqual({ size: 16, inset: 20, above: 20, indent: 40 })
})
