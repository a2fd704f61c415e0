/*
 * Turns what a shape's options say of its picture into one picture element. The four sides to cut
 * become its crop, and the colour options become a list of effects, which `pictureElement` puts
 * together with the picture's id. Options that are missing stand for a picture left as it is.
 */
import { contrastOfGain } from '../drawing/color/contrast.ts'
import { unitsFromShare } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option, pictureFlag } from './option-numbers.ts'
import { pictureElement } from './paint-elements.ts'
import type { ShapeOptions } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'

/** `p:blipFill`: the picture with what is cut away and done to its colours, `recoloring` first. */
export function framedPicture(
  id: string,
  options: ShapeOptions,
  colors: readonly string[],
  recoloring?: XmlElement,
): XmlElement {
  // A side without the option counts as 0, so nothing is cut there.
  const cut = (side: number) => unitsFromShare(options.fraction(side) ?? 0)
  const crop = makeElement('a:srcRect', {
    l: cut(option.cropLeft),
    t: cut(option.cropTop),
    r: cut(option.cropRight),
    b: cut(option.cropBottom),
  })
  const effects = [...(recoloring ? [recoloring] : []), ...effectsOf(options, colors)]
  return pictureElement('p:blipFill', id, [crop], effects)
}

function effectsOf(options: ShapeOptions, colors: readonly string[]): XmlElement[] {
  const effects: XmlElement[] = []
  const clear = options.number(option.pictureClear)
  // Without the option, or where its number gives no colour, no colour is made clear.
  const val = clear === undefined ? undefined : readStoredColor(clear, options, colors)
  if (val) {
    const color = makeElement('a:srgbClr', { val })
    // The same colour with an alpha of 0: changing the one into the other makes its pixels
    // see-through.
    const unseen = makeElement('a:srgbClr', { val }, [makeElement('a:alpha', { val: 0 })])
    effects.push(
      makeElement('a:clrChange', {}, [
        makeElement('a:clrFrom', {}, [color]),
        makeElement('a:clrTo', {}, [unseen]),
      ]),
    )
  }
  if (options.flag(option.pictureFlags, pictureFlag.grey)) effects.push(makeElement('a:grayscl'))
  if (options.flag(option.pictureFlags, pictureFlag.twoTone)) {
    effects.push(makeElement('a:biLevel', { thresh: unitsFromShare(0.5) }))
  }
  // Stored from -0.5 to 0.5
  const brightness = 2 * (options.fraction(option.pictureBrightness) ?? 0)
  const contrast = contrastOfGain(options.fraction(option.pictureContrast) ?? 1)
  // Left out when both come to 0. A stored brightness of 0.25 is doubled to 0.5 first.
  if (brightness || contrast) {
    effects.push(
      makeElement('a:lum', {
        bright: unitsFromShare(brightness),
        contrast: unitsFromShare(contrast),
      }),
    )
  }
  return effects
}
