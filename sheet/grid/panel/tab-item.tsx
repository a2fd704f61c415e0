import { defineComponent } from 'vue'

/** letters; no more fit the widest tab, and a file may have a million of them */
const longestTitle = 240

/** The tab of one sheet. */
export const TabItem = defineComponent({
  name: 'TabItem',
  props: {
    title: { type: String, required: true },
    /** hexadecimal digits */
    color: { type: String, default: '' },
    highlight: { type: String, default: undefined },
    active: Boolean,
    selected: Boolean,
    disabled: Boolean,
    diff: Boolean,
  },
  setup(props) {
    return () => (
      <button
        type="button"
        class={[
          'orli-o-sh-tab',
          { active: props.active, selected: props.selected, disabled: props.disabled },
          (props.diff || props.highlight) && 'marked',
        ]}
        style={props.highlight ? { '--sheet-tab-mark': props.highlight } : undefined}
        role="tab"
        tabindex={props.active ? 0 : -1}
        aria-selected={props.active}
        aria-disabled={props.disabled || undefined}
      >
        <span class="orli-o-sh-tab-title">{props.title.slice(0, longestTitle)}</span>
        {props.color && (
          <span class="orli-o-sh-tab-color" style={{ background: `#${props.color}` }} />
        )}
      </button>
    )
  },
})
