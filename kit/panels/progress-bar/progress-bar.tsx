import { type CSSProperties, defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { clampValue } from '#kit/core/values.ts'
import '#kit/core/theme.css'
import './progress-bar.css'

interface SegmentBorder {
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

/** False leaves the element out; an empty text keeps it. */
const text = { type: [String, Boolean] as PropType<string | false>, default: '' }

/** px without the border. A narrower segment would only show as a smudge, and is left out. */
const leastWidth = 0.9

/** How far something is, as one bar or in coloured segments */
export const ProgressBar = defineComponent({
  name: 'ProgressBar',
  props: {
    title: text,
    percentText: text,
    percent: {
      type: [Number, String, Array] as PropType<number | string | readonly Segment[]>,
      default: 0,
    },
    segmentBorder: { type: Object as PropType<SegmentBorder>, default: () => ({}) },
    /** A line below the bar */
    info: text,
    paused: Boolean,
    disabled: Boolean,
    /** The bar moves, but doesn't say how far the work is. */
    wait: Boolean,
  },
  data: () => ({
    /** By place: apps may leave the ids empty. */
    hiddenSegments: new Set<number>(),
    newestRun: 0,
    stopWatchingSize: undefined as (() => void) | undefined,
  }),
  computed: {
    segments(): readonly Segment[] | undefined {
      return Array.isArray(this.percent) ? this.percent : undefined
    },
    value(): number {
      return clampValue(Number(this.percent) || 0, 0, 100)
    },
  },
  watch: { percent: { flush: 'post', handler: 'hideNarrowSegments' } },
  mounted() {
    this.stopWatchingSize = addResizeListener(this.$el, () => void this.hideNarrowSegments())
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
  },
  methods: {
    /** Shows all segments before it measures: a hidden one would leave its room to the others. */
    async hideNarrowSegments(): Promise<void> {
      if (!this.segments) return
      this.newestRun += 1
      const run = this.newestRun
      this.hiddenSegments = new Set()
      await nextTick()
      if (run !== this.newestRun || !(this.$refs.segments instanceof HTMLElement)) return
      const elements = [...this.$refs.segments.children]
      const narrow = this.segments.flatMap((segment, index) => {
        const width = elements[index]?.getBoundingClientRect().width ?? 0
        const isLast = index === elements.length - 1
        const border = isLast ? 0 : (this.borderOf(segment).size ?? 0)
        return width < leastWidth + border ? [index] : []
      })
      this.hiddenSegments = new Set(narrow)
    },
    borderOf(segment: Segment): SegmentBorder {
      return segment.border ?? this.segmentBorder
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
    renderBar() {
      if (this.segments) {
        return (
          <div ref="segments" class="segments-outer">
            {this.segments.map(
              (segment, index) =>
                !this.hiddenSegments.has(index) && (
                  <div key={index} class="segment-inner" style={this.styleOf(segment)} />
                ),
            )}
          </div>
        )
      }
      const states = {
        paused: this.paused,
        'progress-bar-inner--waiting': this.wait,
        'progress-bar-inner--full': this.value === 100,
      }
      return <div class={['progress-bar-inner', states]} style={{ width: `${this.value}%` }} />
    },
  },
  render() {
    const { title, percentText, info, disabled } = this
    const titleText = title !== false && (
      <div class="progress-title" tabindex={0}>
        {title}
      </div>
    )
    const bar = {
      class: ['progress-bar-outer', { disabled }],
      role: 'progressbar',
      'aria-label': title || undefined,
      'aria-valuenow': this.wait || this.segments ? undefined : this.value,
      'aria-valuemin': 0,
      'aria-valuemax': 100,
    }
    return (
      <div class="progress-wrapper">
        {(title !== false || percentText !== false) && (
          <div class="progress-title-wrapper">
            {titleText &&
              withDirectives(titleText, [[tooltip, { content: title || '', overflowOnly: true }]])}
            {percentText !== false && (
              <div class="progress-percent" tabindex={0}>
                {percentText}
              </div>
            )}
          </div>
        )}
        <div {...bar}>{this.renderBar()}</div>
        {info !== false && (
          <div class="progress-info" tabindex={0}>
            {info}
          </div>
        )}
      </div>
    )
  },
})
