import { uprightBox } from '../../../drawing/box.ts'
import { readOutline } from '../../../drawing/geometry/read-outline.ts'
import { textInsets } from '../../../drawing/text-area.ts'
import { emuPerPx, pxFromEmu } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** Gives a shape's place the size that its outline leaves free for text. Where that begins, nobody asks. */
export function textPlace(place: Place, outline: XmlElement): Place {
  const box = uprightBox(pxFromEmu(place.width), pxFromEmu(place.height))
  const insets = textInsets(box, readOutline(makeElement('p:spPr', {}, [outline]), box))
  return {
    ...place,
    width: place.width - (insets.left + insets.right) * emuPerPx,
    height: place.height - (insets.top + insets.bottom) * emuPerPx,
  }
}
