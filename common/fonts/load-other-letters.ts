import { useOtherLetters } from './fitted-fonts.ts'

/** Has letters of other scripts than Latin ones fitted, too. To be awaited before they are measured. */
export async function loadOtherLetters(): Promise<void> {
  const { findOtherLetters } = await import('./other-letters.ts')
  useOtherLetters(findOtherLetters)
}
