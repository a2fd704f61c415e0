/*
 * Checks that `BuiltPackage` gives nothing, instead of throwing, for parts that can't be parsed or
 * written.
 */
import { expect, it, vi } from 'vitest'
import { BuiltPackage } from './built-package.ts'
import { ReadingBudget } from './reading-budget.ts'

it('has nothing for parts that are damaged, as packed files do', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const file = new BuiltPackage('main.xml', new ReadingBudget())
  file.add('chart.xml', new TextEncoder().encode('no XML'))
  file.addLater('picture.wmf', () => {
    throw new Error('It is cut short.')
  })
  expect(file.readXml('chart.xml')).toBeUndefined()
  // `sizeOf` runs the failing writer and drops it, so `readBytes` finds neither writer nor
  // content.
  expect([file.sizeOf('picture.wmf'), file.readBytes('picture.wmf')]).toEqual([0, undefined])
})
