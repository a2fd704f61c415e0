import { decodeXml } from '../xml/parse-xml.ts'

/** Bytes: more than stands before the root element. */
const looked = 4096

const office = 'http://schemas\\.microsoft\\.com/office/'
const start = new RegExp(
  `<(?:\\w+:)?(?:package|wordDocument)\\s[^>]*["']${office}(?:2006/xmlPackage|word/2003/wordml)["']`,
)

/** Whether a text is a Word file in a single XML text, as servers write them and name them .doc. */
export function isWordXml(bytes: Uint8Array): boolean {
  return start.test(decodeXml(bytes.subarray(0, looked)))
}
