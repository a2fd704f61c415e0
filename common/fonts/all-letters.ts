import { useLetters } from './letters-of-fonts.ts'
import letters from './letters-of-fonts.txt?raw'
import { rowsByName } from './rows-by-name.ts'

/*
 * Whoever imports this knows the letters of the fonts that most texts are written in: readers of files do, and tell pages of
 * those that their file has. The widths are those that the fonts' makers publish, or of free fonts that are made to be as
 * wide. Of Aptos, Franklin Gothic, Malgun Gothic, Helvetica Neue and the light cuts of others only averages are published, which
 * letters of similar fonts share here.
 */
useLetters(rowsByName(letters))
