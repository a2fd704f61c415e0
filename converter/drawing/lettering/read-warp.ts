import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readAdjustValues } from '../geometry/read-outline.ts'
import { type LetterWarp, letterForm } from './letter-forms.ts'

/** How letters are bent; undefined for those in plain lines. `body` has the settings of their text, as `a:bodyPr` does. */
export function readWarp(body: XmlElement | undefined): LetterWarp | undefined {
  const warp = childElement(body, 'a:prstTxWarp')
  const preset = warp?.attributes.prst
  if (!preset || preset === 'textNoShape') return undefined
  return { form: letterForm(preset, readAdjustValues(childElement(warp, 'a:avLst'))) }
}
