import { decodeXml } from '../xml/parse-xml.ts'

/** Bytes: more than stands before the root element. */
const looked = 2048

/** Whether a text is a workbook in a single XML file, as business programs write them and name them .xls. */
export function isXmlWorkbook(bytes: Uint8Array): boolean {
  const start = decodeXml(bytes.subarray(0, looked))
  return /<(?:\w+:)?Workbook\s[^>]*"urn:schemas-microsoft-com:office:spreadsheet"/.test(start)
}
