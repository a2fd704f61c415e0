import type { TextSettings } from '../text-settings.ts'

/** Gathers what a file says of its text as a whole. */
export class DocumentSettings implements TextSettings {
  /** 1/20 pt: half an inch, unless the file says otherwise */
  tabStep = 720
  hasEvenPages = false
  joinsSpaces = false
  endsBelowBreaks = false
  stretchesBreaks = false
  showsPageColor = false

  /** Whether the word is a setting. */
  control(word: string, value: number | undefined): boolean {
    if (word === 'viewbksp') this.showsPageColor = value === 1
    else if (word === 'deftab') this.tabStep = value ?? this.tabStep
    else if (word === 'htmautsp') this.joinsSpaces = true
    else if (word === 'expshrtn') this.stretchesBreaks = true
    else if (word === 'spltpgpar') this.endsBelowBreaks = true
    else return false
    return true
  }
}
