/*
 * Makes text wider only where a list of fonts is measured, and expects `hasFont` to still tell
 * missing fonts from present ones.
 */
import { expect, vi } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { measuringContext } from '../measuring-context.ts'
import { hasFont } from './has-font.ts'

itInTestFonts(
  'knows missing fonts where the browser rounds the widths of letters for some lists of fonts only',
  () => {
    const context = measuringContext()!
    // Bound before the spy replaces it, which would call itself otherwise.
    const measure = context.measureText.bind(context)
    /** px, which rounding adds to a letter */
    const added = 0.4
    const measuring = vi.spyOn(context, 'measureText').mockImplementation(text => {
      const { width } = measure(text)
      // 14 letters in `Nowhere, serif` gain 5.6 px, those in `serif` none.
      const isList = context.font.includes(',')
      return { width: isList ? width + added * text.length : width } as TextMetrics
    })
    expect(['Nowhere', 'Arial', 'Times New Roman'].map(name => hasFont(name))).toEqual([
      false,
      true,
      true,
    ])
    measuring.mockRestore()
  },
)
