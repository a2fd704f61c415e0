import { expect, it } from 'vitest'
import { drawnEastAsianFont } from '#common/fonts/drawn-font.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { EquationJson } from '../../document-json.ts'
import { bodyOf } from '../testing/convert-body.ts'

const ruby = `<w:ruby><w:rubyPr><w:rubyAlign w:val="distributeSpace"/><w:hps w:val="10"/></w:rubyPr>
  <w:rt><w:r><w:rPr><w:sz w:val="20"/></w:rPr><w:t>じ</w:t></w:r></w:rt>
  <w:rubyBase><w:r><w:rPr><w:sz w:val="20"/></w:rPr><w:t>漢字</w:t></w:r></w:rubyBase></w:ruby>`

function reading(properties = ''): EquationJson {
  const grid = '<w:sectPr><w:docGrid w:type="lines" w:linePitch="360"/></w:sectPr>'
  const body = `<w:p><w:pPr>${properties}</w:pPr><w:r>${ruby}</w:r></w:p>${grid}`
  return bodyOf(body)[0]!.content![0]!.attrs as unknown as EquationJson
}

itInTestFonts('stands above the middle of its word', () => {
  const { text, width, texts } = reading()
  expect(text).toBe('漢字(じ)')
  const [first, second, above] = texts
  expect([first!.y, second!.y]).toEqual([0, 0])
  expect(above!.size).toBeCloseTo(first!.size / 2, 1)
  expect(above!.y).toBeLessThan(-10)
  expect(above!.x + above!.size / 2).toBeCloseTo(width / 2, 0)
})

it('takes whole lines of the page, but for those of an exact height', () => {
  expect(reading().height).toBeGreaterThan(36)
  expect(reading('<w:spacing w:line="360" w:lineRule="exact"/>').height).toBeLessThan(24)
})

it('has each letter in the font of its script', () => {
  const fonts = '<w:rFonts w:ascii="Arial" w:hAnsi="Arial" w:eastAsia="SimHei"/>'
  const styles = `<w:docDefaults><w:rPrDefault><w:rPr>${fonts}</w:rPr></w:rPrDefault></w:docDefaults>`
  const run = (text: string) => `<w:r><w:t>${text}</w:t></w:r>`
  const word = `<w:ruby><w:rt>${run('じ')}</w:rt><w:rubyBase>${run('A字')}</w:rubyBase></w:ruby>`
  const [paragraph] = bodyOf(`<w:p><w:r>${word}</w:r></w:p>`, { styles })
  const { texts } = paragraph!.content![0]!.attrs as unknown as EquationJson
  const fontOf = ({ marks }: (typeof texts)[number]) =>
    marks?.find(({ _ }) => _ === 'font_family')?.value
  const chinese = drawnEastAsianFont('SimHei')
  expect(texts.map(fontOf)).toEqual(['Arial', chinese, chinese])
})
