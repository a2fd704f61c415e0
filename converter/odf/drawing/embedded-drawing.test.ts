/*
 * Builds small OpenDocument files in memory, opens them and runs the result through the docx
 * converter, then checks the node tree that comes out. Both tests are about drawings inside
 * frames: one kept in an embedded object, one written among the words of a text box. They look
 * nodes up by type with the recursive helper at the end.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { contentXml, makeOdf } from '../testing/make-odf.ts'

const object = '<draw:object xlink:href="./Object 1"/>'

it('shows the drawing of another file as large as its frame, but for itself in it', async () => {
  const box = (attributes: string, content: string) =>
    `<draw:frame ${attributes}>${content}</draw:frame>`
  // The second frame points back at the object that holds this page. Following it would add shapes
  // beyond the one expected below.
  const page =
    '<draw:rect svg:x="2in" svg:y="1in" svg:width="1in" svg:height="2in"><text:p>in it</text:p></draw:rect>' +
    box('svg:width="9in" svg:height="9in"', object)
  const item = (name: string, value: number) =>
    `<config:config-item config:name="VisibleArea${name}">${value}</config:config-item>`
  // In 1/100 mm: the visible part starts 1 inch from the left and is 4 inches wide and high.
  const seen = item('Left', 2540) + item('Top', 0) + item('Width', 10_160) + item('Height', 10_160)
  const config = 'xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"'
  const parts = {
    'Object 1/content.xml': contentXml('text', '').replace(
      '<office:text></office:text>',
      `<office:drawing><draw:page>${page}</draw:page></office:drawing>`,
    ),
    'Object 1/settings.xml': `<office:document-settings xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" ${config}><office:settings><config:config-item-set>${seen}</config:config-item-set></office:settings></office:document-settings>`,
  }
  const frame = box('text:anchor-type="as-char" svg:width="2in" svg:height="2in"', object)
  const bytes = makeOdf('text', { content: `<text:p>${frame}</text:p>`, parts })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const shapes = find(convertDocx(file, new FileImages(file)).content.data!, 'shape')
  expect(shapes).toHaveLength(1)
  // Half as large as in its own file
  const { width, height } = shapes[0]!.attrs!.config as DrawingJson
  // The frame shows 4 inches in 2, so the rectangle of 1 by 2 inches becomes 0.5 by 1 inch: 48 by
  // 96 pixels at 96 per inch.
  expect([width, height]).toEqual([48, 96])
  expect(JSON.stringify(shapes)).toContain('"in it"')
})

it('draws the shapes in a frame as a picture, with their words, above its caption', async () => {
  const shape =
    '<draw:g text:anchor-type="as-char"><draw:rect svg:width="1in" svg:height="1in"><text:p>in it</text:p></draw:rect><draw:line svg:x1="0in" svg:y1="1in" svg:x2="2in" svg:y2="2in"/></draw:g>'
  const content = `<text:p><draw:frame svg:width="3in"><draw:text-box><text:p>${shape}</text:p><text:p>caption</text:p></draw:text-box></draw:frame></text:p>`
  const file = await openOfficeFile(makeOdf('text', { content }), new ReadingBudget())
  const images = new FileImages(file)
  const [box] = find(convertDocx(file, images).content.data!, 'text_box')
  expect(find(box!, 'picture')).toHaveLength(1)
  // The rectangle's words belong to the picture, so they must not turn up as text nodes too.
  expect(find(box!, 'text').map(({ text }) => text)).toEqual(['caption'])
})

/**
 * Parents come before their children, and the search goes on inside a match, so nested nodes of
 * the same type count as well.
 */
const find = (node: NodeJson, type: string): NodeJson[] => [
  ...(node.type === type ? [node] : []),
  ...(node.content ?? []).flatMap(child => find(child, type)),
]
