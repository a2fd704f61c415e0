import { expect, it } from 'vitest'
import { getScriptRules } from '#office/text/characters/script-rules.ts'
import { readWorkbook } from './read-workbook.ts'

it('has the rules for other than Latin letters loaded before a workbook with any is shown', async () => {
  const read = (text: string) => {
    const cells = `{"index":{},"sh_1":{"rows":{\n},"cells":{\n"0":{"0":{"v":"${text}"}}\n}}}`
    return readWorkbook(new Blob([`{"data":${cells},"success":true}`]), () => true)
  }
  await read('L’été — 12 €')
  expect(getScriptRules()).toBeUndefined()
  const workbook = await read('שלום')
  expect(workbook?.snapshot).toMatchObject({ sh_1: { cells: { 0: { 0: { v: 'שלום' } } } } })
  expect(getScriptRules()).toBeDefined()
})
