import { expect, it, vi } from 'vitest'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { convertDocx } from '../convert-docx.ts'

it('reads a header once, however many sections on other papers begin below it', () => {
  const place = (name: string) =>
    `<wp:position${name} relativeFrom="margin"><wp:posOffset>0</wp:posOffset></wp:position${name}>`
  const box =
    '<wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="9525" cy="9525"/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr><wps:bodyPr/></wps:wsp>'
  const drawing = `<w:r><w:drawing><wp:anchor>${place('H')}${place('V')}<wp:extent cx="9525" cy="9525"/><wp:wrapNone/><a:graphic><a:graphicData>${box}</a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
  const section = (width: number) =>
    `<w:p><w:pPr><w:sectPr><w:headerReference r:id="head"/><w:pgSz w:w="${width}" w:h="16838"/></w:sectPr></w:pPr>${drawing}</w:p>`
  const readsFor = (count: number) => {
    const body = Array.from({ length: count }, (_, at) => section(at % 2 ? 11_906 : 15_000))
    const file = makePackage({
      '[Content_Types].xml': '<Types/>',
      'word/document.xml': `<w:document><w:body>${body.join('')}<w:sectPr/></w:body></w:document>`,
      'word/head.xml': '<w:hdr><w:p/></w:hdr>',
      'word/_rels/document.xml.rels': relationshipsXml({ head: ['header', 'head.xml'] }),
    })
    const readXml = vi.spyOn(file, 'readXml')
    convertDocx(file, { nameOf: part => part, nameOfDrawing: svg => svg })
    return readXml.mock.calls.filter(([part]) => part === 'word/head.xml').length
  }
  expect(readsFor(9)).toBe(readsFor(3))
})
