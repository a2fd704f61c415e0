import { defineComponent, type PropType, withDirectives } from 'vue'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import type { ScheduleOption } from './schedule-option.ts'
import { isInArea, type SlotArea, splitsOf } from './schedule-text.ts'

const builtInColors = ['blue', 'green', 'orange', 'red', 'yellow']

/** Classes and style by which an option's colour shows */
export function colorOf({ color, clear }: ScheduleOption, prefix: string) {
  if (clear || !color) return { class: clear && `${prefix}--clear` }
  if (builtInColors.includes(color)) return { class: `${prefix}--${color}` }
  return { style: { background: color } }
}

/**
 * The slots of one day. A component of its own, so that painting and hovering only draw the days
 * again that change.
 */
export const ScheduleDay = defineComponent({
  name: 'ScheduleDay',
  props: {
    day: { type: Number, required: true },
    label: { type: String, required: true },
    /** One digit a slot: the place of its option in `options` */
    digits: { type: String, required: true },
    options: { type: Array as PropType<readonly ScheduleOption[]>, required: true },
    splitMinute: { type: Number, required: true },
    /** What a click or the end of the drag would paint, if it reaches into this day */
    marked: Object as PropType<SlotArea>,
    orliId: String,
  },
  emits: { paint: (_column: number) => true },
  methods: {
    renderSlot(digit: string, column: number) {
      const { day, splitMinute, marked, options } = this
      const option = options[Number(digit)] ?? options[0]
      const splits = splitsOf(splitMinute)
      const [hour, part] = [Math.floor(column / splits), column % splits]
      const look = colorOf(option ?? {}, 'cell-option')
      const classes = [
        'body-cell cell-option',
        `split-${splitMinute}`,
        look.class,
        {
          'split-cell': part > 0,
          'row-col-over': marked && isInArea({ day, column }, marked),
        },
      ]
      const id = partId(this, `inner-cell-${day}-${hour}-${part}`)
      const own = option?.customCellSlot && this.$slots[option.customCellSlot]
      if (own) {
        const cellKey = `${day}-${hour}-${part}`
        const click = () => this.$emit('paint', column)
        const place = { day, hour, hourSplitIndex: part, cellKey, click }
        return own({ ...place, orliId: id, cellCls: classes, style: look.style })
      }
      const place = { day, hour, 'hour-split-index': part }
      return withDirectives(<td key={column} class={classes} style={look.style} {...place} />, [
        [orliId, id],
      ])
    },
  },
  render() {
    const head = (
      <th class="cell body-cell first-cell" {...{ day: this.day }}>
        {this.label}
      </th>
    )
    return (
      <tr class="normal-row">
        {withDirectives(head, [[orliId, partId(this, `first-cell-${this.day}`)]])}
        {[...this.digits].map(this.renderSlot)}
      </tr>
    )
  },
})
