import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import { GlobalState } from '#office/model/state/global-state.ts'
import type { CssAttrs, PageSides, PageSize, TabAttrs } from '../node-state.ts'
import type { PageSetupRecord } from './page-setup.ts'

/** What a style paragraph hands to the paragraphs of its kind. */
export interface CustomStyle {
  readonly marks_json: MarkJsonSet
  readonly marks: MarkSet
  readonly css: CssAttrs
  readonly tab: TabAttrs
}

const pageSetupSlot = GlobalState.registerIndex()
const pageSizeSlot = GlobalState.registerIndex()
const pagePaddingSlot = GlobalState.registerIndex()
const pageContentSizeSlot = GlobalState.registerIndex()
const pageDecorateHeightSlot = GlobalState.registerIndex()
const customStylesSlot = GlobalState.registerIndex()

/** Sizes of pages, and the styles: what the nodes of a document read wherever they stand. */
export class DocumentGlobalState extends GlobalState {
  setPageSetup(setup: PageSetupRecord): void {
    this.set(pageSetupSlot, setup)
  }

  getPageSetup(): PageSetupRecord | undefined {
    return this.get(pageSetupSlot)
  }

  setPageSize(size: PageSize): void {
    this.set(pageSizeSlot, size)
  }

  getPageSize(): PageSize | undefined {
    return this.get(pageSizeSlot)
  }

  setPagePadding(padding: PageSides): void {
    this.set(pagePaddingSlot, padding)
  }

  getPagePadding(): PageSides | undefined {
    return this.get(pagePaddingSlot)
  }

  setPageContentSize(size: PageSize): void {
    this.set(pageContentSizeSlot, size)
  }

  getPageContentSize(): PageSize | undefined {
    return this.get(pageContentSizeSlot)
  }

  /** px: the most that a header or footer may take of a page (`PageSetup.getDecorateMaxHeight`) */
  setPageDecorateHeight(height: number): void {
    this.set(pageDecorateHeightSlot, height)
  }

  getPageDecorateHeight(): number | undefined {
    return this.get(pageDecorateHeightSlot)
  }

  /** `level` is that of a heading, or −1 for all other text. Without a level, all styles are forgotten. */
  setCustomStyle(level?: number | null, style?: CustomStyle): void {
    if (level == null) {
      this.set(customStylesSlot, undefined)
      return
    }
    const styles = this.get<Map<number, CustomStyle | undefined>>(customStylesSlot) ?? new Map()
    this.set(customStylesSlot, styles.set(level, style))
  }

  getCustomStyle(level: number): CustomStyle | undefined {
    return this.get<ReadonlyMap<number, CustomStyle | undefined>>(customStylesSlot)?.get(level)
  }
}
