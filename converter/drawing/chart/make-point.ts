import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** A value or a name, at its place among those of a series. */
export const makePoint = (idx: number, content: string | number): XmlElement =>
  makeElement('c:pt', { idx }, [makeElement('c:v', {}, [String(content)])])
