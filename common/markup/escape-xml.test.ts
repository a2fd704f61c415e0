import { expect, it } from 'vitest'
import { escapeXml } from './escape-xml.ts'

it('writes texts and attributes that read as they were', () => {
  const text = 'if (a[b[0]]>1 && c<"d") \u0007'
  const xml = `<a b="${escapeXml(text)}">${escapeXml(text)}</a>`
  const element = new DOMParser().parseFromString(xml, 'text/xml').documentElement
  const expected = text.replace('\u0007', '')
  expect([element.getAttribute('b'), element.textContent]).toEqual([expected, expected])
})
