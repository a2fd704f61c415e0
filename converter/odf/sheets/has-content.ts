import { elements, type XmlElement } from '../../xml/xml-element.ts'

const contentAttributes = [
  'table:formula',
  'office:value',
  'office:date-value',
  'office:time-value',
  'office:boolean-value',
  'office:string-value',
]

/** A cell may have a value without the text that shows it. Joined cells are seen without either. */
export function hasContent(cell: XmlElement): boolean {
  const { attributes } = cell
  const isGiven = (name: string) => attributes[name] !== undefined
  const isJoined =
    Number(attributes['table:number-columns-spanned']) > 1 ||
    Number(attributes['table:number-rows-spanned']) > 1
  return isJoined || elements(cell).length > 0 || contentAttributes.some(isGiven)
}
