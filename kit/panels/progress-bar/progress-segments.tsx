import { type CSSProperties, defineComponent, nextTick, type PropType } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'

export interface SegmentBorder {
  /** px */
  readonly size?: number
  readonly color?: string
}

export interface Segment {
  readonly id: string
  /** percent of the bar */
  readonly value: number
  readonly color: string
  readonly border?: SegmentBorder
}

/** px without the border. A narrower segment would only show as a smudge, and is left out. */
const leastWidth = 0.9

/** The coloured parts of a progress bar, but for those that are too narrow to be seen */
export const ProgressSegments = defineComponent({
  name: 'ProgressSegments',
  props: {
    segments: { type: Array as PropType<readonly Segment[]>, required: true },
    /** Where a segment has none of its own */
    border: { type: Object as PropType<SegmentBorder>, required: true },
  },
  data: () => ({
    /** By place: apps may leave the ids empty. */
    hiddenSegments: new Set<number>(),
    newestRun: 0,
    stopWatchingSize: undefined as (() => void) | undefined,
  }),
  watch: { segments: { flush: 'post', handler: 'hideNarrowSegments' } },
  mounted() {
    this.stopWatchingSize = addResizeListener(this.$el, () => void this.hideNarrowSegments())
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
  },
  methods: {
    /** Shows all segments before it measures: a hidden one would leave its room to the others. */
    async hideNarrowSegments(): Promise<void> {
      this.newestRun += 1
      const run = this.newestRun
      this.hiddenSegments = new Set()
      await nextTick()
      const bar: HTMLElement | null = this.$el
      if (run !== this.newestRun || !bar) return
      const narrow = this.segments.flatMap((segment, index) => {
        const width = bar.children[index]?.getBoundingClientRect().width ?? 0
        const isLast = index === bar.children.length - 1
        const border = isLast ? 0 : (this.borderOf(segment).size ?? 0)
        return width < leastWidth + border ? [index] : []
      })
      this.hiddenSegments = new Set(narrow)
    },
    borderOf(segment: Segment): SegmentBorder {
      return segment.border ?? this.border
    },
    styleOf(segment: Segment): CSSProperties {
      const { size = 0, color = '#FFFFFF' } = this.borderOf(segment)
      return {
        width: `${clampValue(segment.value, 0, 100)}%`,
        background: segment.color,
        '--border-size': `${size}px`,
        '--border-color': color,
      }
    },
  },
  render() {
    return (
      <div class="segments-outer">
        {this.segments.map(
          (segment, index) =>
            !this.hiddenSegments.has(index) && (
              <div key={index} class="segment-inner" style={this.styleOf(segment)} />
            ),
        )}
      </div>
    )
  },
})
