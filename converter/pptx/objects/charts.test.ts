/*
 * Converts a slide with one chart whose look is spread over several parts of the package, and
 * checks the three objects that come of it: the picture behind the chart, the chart, and the label
 * drawn on top. The slide links only to the chart, and the rest is found through the chart's own
 * relationships.
 */
import { expect, it } from 'vitest'
import { relationshipsXml } from '../../testing/make-package.ts'
import { convertDeck, nodesOfType, place, shape, textOf } from '../testing/convert-deck.ts'

it('draws what belongs to a chart in the colours that it brought along', () => {
  const frame = `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="2" name="" descr="sales"/></p:nvGraphicFramePr>${place(100, 50, 400, 200).replaceAll('a:xfrm', 'p:xfrm')}
    <a:graphic><a:graphicData><c:chart r:id="chart"/></a:graphicData></a:graphic></p:graphicFrame>`
  const points = '<c:numLit><c:pt idx="0"><c:v>1</c:v></c:pt></c:numLit>'
  const corner = (name: string, x: number, y: number) =>
    `<cdr:${name}><cdr:x>${x}</cdr:x><cdr:y>${y}</cdr:y></cdr:${name}>`
  // Nothing in the chart's XML names the theme override, so it has to be found by the type of its
  // relationship. The series has no colour either and takes the first accent of that theme.
  const { objects } = convertDeck({
    slides: [frame],
    links: { chart: ['chart', '../charts/chart1.xml'] },
    parts: {
      'ppt/charts/chart1.xml': `<c:chartSpace>
        <c:chart><c:plotArea><c:barChart><c:ser><c:val>${points}</c:val></c:ser></c:barChart></c:plotArea></c:chart>
        <c:spPr><a:blipFill><a:blip r:embed="picture"/><a:stretch/></a:blipFill></c:spPr>
        <c:userShapes r:id="shapes"/></c:chartSpace>`,
      'ppt/charts/_rels/chart1.xml.rels': relationshipsXml({
        picture: ['image', '../media/a.png'],
        shapes: ['chartUserShapes', '../drawings/drawing1.xml'],
        theme: ['themeOverride', '../theme/override.xml'],
      }),
      'ppt/media/a.png': new Uint8Array(1),
      'ppt/theme/override.xml':
        '<a:themeOverride><a:clrScheme><a:accent1><a:srgbClr val="123456"/></a:accent1></a:clrScheme></a:themeOverride>',
      'ppt/drawings/drawing1.xml': `<c:userShapes><cdr:relSizeAnchor>${corner('from', 0.5, 0.25)}
        ${corner('to', 0.75, 0.5)}${shape('', 'here').replaceAll('p:', 'cdr:')}</cdr:relSizeAnchor></c:userShapes>`,
    },
  })
  const [picture, chart, label] = objects()
  expect(picture?.type).toBe('image_box')
  expect(nodesOfType(chart!, 'chart')[0]?.attrs).toMatchObject({
    alt: 'sales',
    config: { plotArea: { series: [{ color: '#123456' }] } },
  })
  expect(textOf(label!)).toBe('here')
  // The anchors are shares of the chart's box, which is 400 by 200 px at (100, 50). So left is 100
  // + 0.5 * 400 = 300, top is 50 + 0.25 * 200 = 100, and a quarter of each side gives 100 by 50.
  expect(label?.attrs?.transform).toEqual({ left: 300, top: 100, width: 100, height: 50 })
})
