import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { signOf } from '../values/numbers.ts'
import type { MultiSelection, SelectionOptions } from './multi-selection.ts'
import type { MultiSelectionBase } from './multi-selection-base.ts'
import { MultiSlideSelection } from './multi-slide-selection.ts'
import type { SingleSelection } from './single-selection.ts'
import { arrangeSections, type SectionEntry, type SlideSection } from './slide-sections.ts'

/** The side of the selected slide: before it (−1) or after it (1). */
type Side = -1 | 1

/**
 * The gap between two slides in the list of slides: a slide, and the side of it on which the gap
 * lies.
 */
export class MultiSlideSeparatorSelection extends MultiSlideSelection {
  bias: Side
  /** the section that starts in the gap; it decides the side */
  section: { readonly id: string; readonly dir: Side } | null = null

  constructor(selections: readonly SingleSelection[], options?: SelectionOptions | null) {
    super(selections, options)
    this.bias = signOf(options?.bias)
    this.initCorrespondingSection(options?.sectionId)
  }

  static override checkNode(node: Node): boolean {
    return node.is('Slide') || node.is('Layout')
  }

  static override findNextSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return super.findNextSlide($slide, { ...options, bias: -1 })
  }

  static override findFirstSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return super.findFirstSlide($slide, { ...options, bias: 1 })
  }

  static override findLastSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return super.findLastSlide($slide, { ...options, bias: 1 })
  }

  get isMultiSlideSeparatorSelection(): boolean {
    return true
  }

  override get supportMulti(): boolean {
    return false
  }

  override get copyable(): boolean {
    return false
  }

  override get defaultOptions(): SelectionOptions {
    return { bias: this.bias, sectionId: this.sectionId }
  }

  get showIndex(): number {
    return this.$from().index()
  }

  get showDirection(): Side {
    return this.section?.dir ?? this.bias
  }

  /** 2.5 is the gap between the slides with the indexes 2 and 3. */
  get separatorIndex(): number {
    return this.showIndex + 0.5 * this.showDirection
  }

  get sectionId(): string | null {
    return this.section?.id ?? null
  }

  /** So a gap equals the selection of its slide, and the gap on the slide's other side. */
  override eqType(other: MultiSelectionBase): boolean {
    return other.is('Slide')
  }

  initCorrespondingSection(sectionId?: string | null): void {
    if (sectionId == null || !this.node().is('Slide')) return
    const slides = this.root.queryAllNode('/slide_container/slide')
    const slideIds = slides.map(slide => slide.getAttrValue<string>('id') ?? '')
    const settings = this.root.queryChildNode('settings')
    const records = settings?.getAttrValue<readonly SlideSection[]>('sections') ?? []
    const entries = arrangeSections(slideIds, records)
    this.updateRelatedSection(entries.find(({ id }) => id === sectionId))
  }

  /** A section that starts elsewhere isn't kept, but sets the side to the one on which it lies. */
  updateRelatedSection(entry?: SectionEntry | null): void {
    if (!entry) {
      this.bias = this.showDirection
      this.section = null
      return
    }
    const distance = entry.indexStarted - this.showIndex
    const startsHere = distance === 0 || distance === 1
    this.section = startsHere ? { id: entry.id, dir: distance === 0 ? -1 : 1 } : null
    if (!startsHere) this.bias = distance > 0 ? 1 : -1
  }
}
