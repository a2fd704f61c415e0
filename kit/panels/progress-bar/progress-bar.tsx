/*
 * Draws a title with a percent text, the bar below them and a line of information under it. The
 * type of `percent` decides the bar: an array is handed to ProgressSegments, and a number or
 * numeric text becomes the width of a single inner element. The component keeps no state, so what
 * it shows follows from its props.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { ProgressSegments, type Segment, type SegmentBorder } from './progress-segments.tsx'
import '#kit/core/theme.css'
import './progress-bar.css'

/** False leaves the element out; an empty text keeps it. */
const text = { type: [String, Boolean] as PropType<string | false>, default: '' }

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
  computed: {
    // An empty array counts as segments too, and gives a bar without parts instead of one at 0
    // percent.
    segments(): readonly Segment[] | undefined {
      return Array.isArray(this.percent) ? this.percent : undefined
    },
    // Text that isn't numeric turns into NaN and then 0, and the rest is kept between 0 and 100:
    // "130" gives 100, "abc" gives 0.
    value(): number {
      return clampValue(Number(this.percent) || 0, 0, 100)
    },
  },
  methods: {
    renderBar() {
      if (this.segments) {
        return <ProgressSegments segments={this.segments} border={this.segmentBorder} />
      }
      // `value` is limited already, so a percent of 130 is full as well. A waiting bar still gets
      // its width from `percent`.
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
    // A progressbar without `aria-valuenow` is indeterminate to screen readers, as a waiting bar
    // should be; segments have no single value to tell. An empty title leaves the label out.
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
