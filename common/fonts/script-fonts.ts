import { useScriptFonts } from './font-table.ts'
import { rowsByName } from './rows-by-name.ts'
import scriptFonts from './script-fonts.txt?raw'

/*
 * Whoever imports this knows the fonts that are made for letters of other scripts, too. Every third text in Latin letters
 * names one of them, so readers of files have all at once. Pages are told of those that their file has.
 */
useScriptFonts(rowsByName(scriptFonts))
