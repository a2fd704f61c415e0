import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readAdjustValues } from '../geometry/read-outline.ts'
import { type LetterWarp, letterForm } from './letter-forms.ts'

/** How letters are bent; undefined where they stand as others do. `body` is `a:bodyPr` or the like. */
export function readWarp(body: XmlElement | undefined): LetterWarp | undefined {
  const warp = childElement(body, 'a:prstTxWarp')
  const preset = warp?.attributes.prst
  if (!preset || preset === 'textNoShape') return undefined
  return { form: letterForm(preset, readAdjustValues(childElement(warp, 'a:avLst'))) }
}
