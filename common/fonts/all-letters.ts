import { useLetters } from './letters-of-fonts.ts'
import letters from './letters-of-fonts.txt?raw'
import { rowsByName } from './rows-by-name.ts'

/*
 * Whoever imports this knows the letters of the fonts that most texts are written in: readers of files do, and tell pages of
 * those that their file has. The widths are published ones, or those of free fonts that are made to be as wide. Of Aptos,
 * Franklin Gothic, Malgun Gothic, Helvetica Neue, Calibri Light, the lighter and stronger Segoe UI, and Cambria in bold or
 * italics only averages are known: there, letters have the proportions of a similar font.
 */
useLetters(rowsByName(letters))
