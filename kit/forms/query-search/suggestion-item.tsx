/*
 * Draws one row of the suggestion list, either an option or the head of a group. Both share the
 * text and the optional prompt beside it, and differ in their role and classes. Neither handles
 * clicks: listeners given by the parent fall through to the `li`.
 */
import { defineComponent } from 'vue'

const suggestionProps = {
  display: { type: String, default: '' },
  /** Accepted from callers; nothing shows it. */
  value: { type: String, default: '' },
  prompt: { type: String, default: '' },
  selected: Boolean,
  focused: Boolean,
  inGroup: Boolean,
}

export const SuggestionItem = defineComponent({
  name: 'SuggestionItem',
  props: { ...suggestionProps, selectable: { type: Boolean, default: true } },
  methods: {
    renderContent() {
      const { display, prompt } = this
      return (
        <span class="search-suggestion-item-content">
          <span class="item-display">{display}</span>
          {prompt && <span class="item-prompt">{prompt}</span>}
        </span>
      )
    },
  },
  render() {
    const { selected, focused, selectable, inGroup } = this
    const states = {
      'v-search-suggestions-item-selected': selected,
      'v-search-suggestions-item-focused': focused,
      unselectable: !selectable,
      'child-item': inGroup,
    }
    // A row that can't be selected stays an option, but is announced as disabled.
    const row = { role: 'option', 'aria-selected': selected, 'aria-disabled': !selectable }
    return (
      <li class={['v-search-suggestions-item', states]} {...row}>
        {this.renderContent()}
      </li>
    )
  },
})

/** The head of a group, which can't be chosen */
export const SuggestionGroupItem = defineComponent({
  name: 'SuggestionGroupItem',
  extends: SuggestionItem,
  props: { selectable: Boolean },
  // Replaces the inherited `render`, while `renderContent` and the other props still come from
  // `SuggestionItem`. The role keeps the head from being counted among the options.
  render() {
    const { selected, focused } = this
    const states = {
      'v-search-suggestions-item-selected': selected,
      'v-search-suggestions-item-focused': focused,
    }
    return (
      <li class={['v-search-suggestions-item group', states]} role="presentation">
        {this.renderContent()}
      </li>
    )
  },
})
