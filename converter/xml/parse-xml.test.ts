import { expect, it } from 'vitest'
import { inUtf8, parseXml } from './parse-xml.ts'
import { childElement, elements, ownText, wholeText } from './xml-element.ts'

it('gives names their usual prefixes, whichever the file uses', () => {
  const transitional = parseXml(
    `<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:p w:id="1"/></w:document>`,
  )
  const strict = parseXml(
    `<document xmlns="http://purl.oclc.org/ooxml/wordprocessingml/main" xmlns:q="http://purl.oclc.org/ooxml/wordprocessingml/main"><p q:id="1"/></document>`,
  )
  expect(strict).toEqual(transitional)
  expect(strict.children).toMatchObject([{ name: 'w:p', attributes: { 'w:id': '1' } }])
  // The first open documents were written by drafts of their standard.
  const draft = parseXml('<a xmlns:s="http://www.w3.org/2000/svg" s:width="1cm"/>')
  expect(draft.attributes).toEqual({ 'svg:width': '1cm' })
})

it("doesn't take a foreign element for one of the standard", () => {
  const root = parseXml(
    '<w:p xmlns:w="urn:other"><w:r xmlns:w="urn:schemas-microsoft-com:vml"/></w:p>',
  )
  expect(root.name).toBe('{urn:other}:p')
  expect(elements(root)[0]?.name).toBe('v:r')
})

it('names what an alternative requires by the usual prefixes', () => {
  const root = parseXml(
    `<mc:AlternateContent><mc:Choice Requires="q  w14" xmlns:q="http://schemas.microsoft.com/office/word/2010/wordprocessingShape"/></mc:AlternateContent>`,
  )
  expect(elements(root)[0]?.attributes.Requires).toBe('wps  w14')
})

it('keeps white space in texts and leaves it out between elements', () => {
  const root = parseXml(
    '<w:r>\r\n  <w:t> </w:t>\r\n  <w:t>a &lt;&#x20AC;\r\n<![CDATA[<b>]]></w:t>\r\n</w:r>',
  )
  expect(elements(root).map(ownText)).toEqual([' ', 'a <€\n<b>'])
  expect(root.children).toHaveLength(2)
})

it('tells equal tags apart where their prefix means something else', () => {
  const inner = '<p:b p:c="1"/>'
  const root = parseXml(
    `<a xmlns:p="urn:one">${inner}<d xmlns:p="urn:two">${inner}</d>${inner}</a>`,
  )
  const [one, other, again] = elements(root)
  expect(one).toMatchObject({ name: '{urn:one}:b', attributes: { '{urn:one}:c': '1' } })
  expect(elements(other!)).toMatchObject([{ name: '{urn:two}:b' }])
  expect(again).toEqual(one)
})

it.each([
  ['no quotes', '<a><b c=1>d</b></a>'],
  ['a value that looks like an end', '<a><b c="1" c="2>">d</b ></a>'],
  ['an element that nobody closes', '<a><b c="1">d</a>'],
])('reads on after %s', (_, text) => {
  const [element] = elements(parseXml(text))
  expect(element).toMatchObject({ name: 'b', attributes: { c: '1' }, children: ['d'] })
})

it('reads UTF-16, with and without a mark', () => {
  const text = '<a>é</a>'
  const littleEndian = new Uint8Array(Uint16Array.from(text, c => c.charCodeAt(0)).buffer)
  const bigEndian = littleEndian.map((_, index) => littleEndian[index ^ 1]!)
  for (const bytes of [littleEndian, bigEndian, Uint8Array.of(0xff, 0xfe, ...littleEndian)]) {
    expect(ownText(parseXml(bytes))).toBe('é')
  }
})

it('reads the character set that the first line names', () => {
  const bytes = (name: string, letter: number) =>
    Uint8Array.from([...`<?xml version="1.0" encoding="${name}"?><a>*</a>`], sign =>
      sign === '*' ? letter : sign.charCodeAt(0),
    )
  expect(ownText(parseXml(bytes('windows-1251', 0xc6)))).toBe('Ж')
  expect(new TextDecoder().decode(inUtf8(bytes('ISO-8859-1', 0xe9)))).toBe('<a>é</a>')
  // Neither true nor known.
  expect(ownText(parseXml(bytes('UTF-16', 0x79)))).toBe('y')
  expect(ownText(parseXml(bytes('ISO-10646-UCS-2', 0x79)))).toBe('y')
  expect(ownText(parseXml(bytes('letters', 0x79)))).toBe('y')
})

it('has no inherited attributes', () => {
  const { attributes } = parseXml('<a __proto__="x"/>')
  expect(attributes.constructor).toBeUndefined()
  expect(childElement(parseXml('<a/>'), 'toString')).toBeUndefined()
})

it('takes a document type that declares nothing', () => {
  const root = parseXml('<!DOCTYPE math PUBLIC "-//W3C//DTD MathML 2.0//EN" "math.dtd"><math/>')
  expect(root.name).toBe('math')
})

it('takes of a text that is cut off what had ended', () => {
  const whole = {
    children: [
      { name: 'c', children: ['100'] },
      { name: 'c', children: [] },
    ],
  }
  expect(parseXml('<a><b><c>100</c><c>10')).toMatchObject({ name: 'a', children: [whole] })
  expect(parseXml('<a><b><c>100</c><c></c><c d="1')).toMatchObject({ children: [whole] })
})

it('leaves out only what is nested too deeply', () => {
  const deep = `${'<b>'.repeat(100_000)}deep${'</b>'.repeat(100_000)}`
  expect(wholeText(parseXml(`<a><c>before</c>${deep}<c>after</c></a>`))).toBe('beforeafter')
  // Tags without quotes take longer, so that reading ends there.
  expect(wholeText(parseXml(`<a><c d=1>before</c>${deep}<c>after</c></a>`))).toBe('before')
})

it.each([
  ['no element', 'PK'],
  ['a document type', '<!DOCTYPE a [<!ENTITY b "bb">]><a>&b;</a>'],
])('refuses %s', (_, text) => {
  expect(() => parseXml(text)).toThrow()
})
