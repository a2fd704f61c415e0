import { decodeXml } from '../xml/parse-xml.ts'

/** bytes at the start that are looked at: more than stands before the root element */
const looked = 4096

const office = 'http://schemas\\.microsoft\\.com/office/'
const start = new RegExp(
  `<(?:\\w+:)?(?:package|wordDocument)\\s[^>]*["']${office}(?:2006/xmlPackage|word/2003/wordml)["']`,
)

/** Whether a file is a Word document in a single XML text, as servers write it under a name that ends in .doc. */
export function isWordXml(bytes: Uint8Array): boolean {
  return start.test(decodeXml(bytes.subarray(0, looked)))
}
