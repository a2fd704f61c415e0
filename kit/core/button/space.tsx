import { defineComponent } from 'vue'
import { definePropType } from '../props.ts'
import '../flex-alignment.css'
import './space.css'

const DIRECTIONS = ['row', 'column'] as const
const SPACINGS = ['none', 'regular', 'dense'] as const
const ALIGNMENTS = ['start', 'end', 'baseline', 'center', 'stretch'] as const
const JUSTIFICATIONS = [...ALIGNMENTS, 'space-between', 'space-around', 'space-evenly'] as const

function choice<Value extends string>(values: readonly Value[], initial: NoInfer<Value>) {
  return {
    type: definePropType<Value>(String),
    default: initial,
    validator: (value: unknown) => values.some(known => known === value),
  }
}

/** Sets its content in a row or a column, at even distances. */
export const Space = defineComponent({
  name: 'Space',
  props: {
    direction: choice(DIRECTIONS, 'row'),
    spacing: choice(SPACINGS, 'regular'),
    alignItem: choice(ALIGNMENTS, 'center'),
    justifyContent: choice(JUSTIFICATIONS, 'center'),
  },
  render() {
    const { direction, alignItem, justifyContent, spacing } = this
    const classes = [
      'v-space',
      `direction-${direction}`,
      `align-${alignItem}`,
      `justify-content-${justifyContent}`,
      `spacing-${spacing}`,
    ]
    return <div class={classes}>{this.$slots.default?.()}</div>
  },
})
