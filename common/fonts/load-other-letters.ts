import { useOtherLetters } from './fitted-fonts.ts'

/** Has letters of other scripts than Latin ones fitted, too. To be awaited before they are measured. */
export async function loadOtherLetters(): Promise<void> {
  useOtherLetters(await import('./other-letters.ts'))
}
