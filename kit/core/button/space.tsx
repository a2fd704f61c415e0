/*
 * Lays out slot content by class names alone: each property becomes one class on a single div. The
 * lists of allowed words feed both the property types and the runtime validators, so a word added
 * to a list is accepted at once and comes out as a new class name.
 */
import { defineComponent } from 'vue'
import { definePropType, oneOf } from '../props.ts'
import '../flex-alignment.css'
import './space.css'

const directions = ['row', 'column'] as const
const spacings = ['none', 'regular', 'dense'] as const
const alignments = ['start', 'end', 'baseline', 'center', 'stretch'] as const
const justifications = [...alignments, 'space-between', 'space-around', 'space-evenly'] as const

/**
 * `NoInfer` keeps `initial` from widening `Value`: beside `directions`, a default of 'rows' fails
 * to compile.
 */
function choice<Value extends string>(values: readonly Value[], initial: NoInfer<Value>) {
  return {
    type: definePropType<Value>(String),
    default: initial,
    validator: oneOf(values),
  }
}

/** Sets its content in a row or a column, at even distances. */
export const Space = defineComponent({
  name: 'Space',
  props: {
    direction: choice(directions, 'row'),
    spacing: choice(spacings, 'regular'),
    alignItem: choice(alignments, 'center'),
    justifyContent: choice(justifications, 'center'),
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
