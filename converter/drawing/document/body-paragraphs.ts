import { pxFromPt } from '#common/css-units.ts'
import { singleLineHeight } from '#common/text/engine-measures.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { middleLine } from '../../fonts/line-box.ts'
import { largestSize } from '../../fonts/size-mark.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readInteger, readShare } from '../read-values.ts'
import { readBodyText } from './read-body-text.ts'

/** The text of a diagram's shape as paragraphs that state their own spacing, so that the document's doesn't apply. */
export function readBodyParagraphs(body: XmlElement, source: ColorSource): NodeJson[] {
  const written = childrenNamed(body, 'a:p')
  return readBodyText(body, source).map((paragraph, at, all) => ({
    ...paragraph,
    attrs: {
      ...paragraph.attrs,
      ...spacingOf(paragraph, childElement(written[at], 'a:pPr')),
      ...(at === 0 && { paddingTop: 0 }),
      ...(at === all.length - 1 && { paddingBottom: 0 }),
    },
  }))
}

function spacingOf(
  { content = [] }: NodeJson,
  properties: XmlElement | undefined,
): AttrsJson<'paragraph'> {
  const size = largestSize(content) || engineLook.font.size
  const family = content[0]?.marks?.find(({ _ }) => _ === 'font_family')?.value
  const line = singleLineHeight * pxFromPt(size)
  const spaceOf = (name: string, usual: number): number => {
    const space = childElement(properties, name)
    const points = childElement(space, 'a:spcPts')
    if (points) return pxFromPt(readInteger(points.attributes.val) / 100)
    const share = childElement(space, 'a:spcPct')
    return line * (share ? Math.max(0, readShare(share.attributes.val)) : usual)
  }
  const height = Math.max(1, spaceOf('a:lnSpc', 1))
  return {
    lineBox: middleLine(height, { size, name: String(family ?? engineLook.font.family) }),
    paddingTop: round(spaceOf('a:spcBef', 0)),
    paddingBottom: round(spaceOf('a:spcAft', 0)),
  }
}
