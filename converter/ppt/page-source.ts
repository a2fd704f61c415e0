import type { Media } from '../art/media.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { DeckDocument, PageEntry } from './deck-document.ts'
import type { DeckFile } from './deck-file.ts'
import type { DeckLinks } from './deck-links.ts'
import type { PageLines } from './pages/page-lines.ts'
import type { ParentShapes } from './shapes/parent-shapes.ts'
import type { LookSource } from './text/text-color.ts'
import type { TextStyles } from './text/text-styles.ts'

/** What all pages of a deck refer to. */
export interface DeckSource {
  readonly stored: DeckFile
  readonly document: DeckDocument
  readonly file: BuiltPackage
  readonly media: Media
  readonly links: DeckLinks
  readonly parents: ParentShapes
  readonly budget: ReadingBudget
}

/** What the shapes of one page refer to. */
export interface PageSource {
  readonly deck: DeckSource
  /** of the modern file */
  readonly part: string
  readonly look: LookSource
  readonly styles: TextStyles
  readonly texts: PageEntry['texts']
  /** what stands in the frames of the master that are shown on a slide */
  readonly pageLines?: PageLines
}
