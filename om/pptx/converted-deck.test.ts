/*
 * Converts one deck holding many kinds of objects, loads the result into the presentation schema
 * and expects that no node has children its type forbids. The same objects stand directly on
 * slides, inside groups, in the layout and in the master.
 */
import { expect, it } from 'vitest'
import { convertDeck, place, shape } from '#converter/pptx/testing/convert-deck.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { presentationSchema } from '#office/presentation/schema/presentation-schema.ts'

/** Nodes whose children may not stand there. Loading doesn't look, and drawing them fails. */
function misfits(node: Node): string[] {
  if (node.isText) return []
  const inner: string[] = []
  node.content.forEach(child => {
    inner.push(...misfits(child))
  })
  // Checks each node's own children and puts its type name before those found deeper, so a failure
  // lists the outermost culprit first.
  return node.type.validContent(node.content, node.attrs) ? inner : [node.type.name, ...inner]
}

const frame = (content: string) =>
  `<p:graphicFrame><p:xfrm><a:off x="0" y="0"/><a:ext cx="9525" cy="9525"/></p:xfrm><a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></p:graphicFrame>`

it('converts every kind of object into nodes that may stand where they are', () => {
  const box = place(0, 0, 90, 30)
  const title = shape(box, 'Title', '<p:ph type="title"/>')
  const body = shape(box, 'Text', '<p:ph type="body" idx="1"/>')
  const number = '<a:p><a:fld type="slidenum"><a:t>1</a:t></a:fld><a:br/></a:p>'
  // Includes thin cases: a star whose paragraph is empty, and a table with two columns but a
  // single cell in its row.
  const objects = [
    title,
    body,
    shape(box, number, '<p:ph type="sldNum"/>'),
    shape(`${box}<a:prstGeom prst="ellipse"/>`, 'Shape'),
    shape(`${box}<a:prstGeom prst="star5"/>`, '<a:p/>'),
    shape(
      `${box}<a:prstGeom prst="line"/><a:ln><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln>`,
    ),
    frame('<a:tbl><a:tblGrid><a:gridCol/><a:gridCol/></a:tblGrid><a:tr><a:tc/></a:tr></a:tbl>'),
  ]
  // Leaves out the first three, which are placeholders; title and body get a group of their own
  // below.
  const group = `<p:grpSp><p:grpSpPr>${box}</p:grpSpPr>${objects.slice(3).join('')}</p:grpSp>`
  const { document } = convertDeck({
    slides: [
      ...objects,
      group,
      `<p:grpSp><p:grpSpPr>${box}</p:grpSpPr>${title}${body}</p:grpSp>`,
      '',
    ],
    layout: title + body,
    master: title + body + shape(box, 'Logo'),
  })
  expect(misfits(presentationSchema.nodeFromJSON(document))).toEqual([])
})
