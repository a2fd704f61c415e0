/*
 * Renders an icon, a title, a text and an action button for a panel without entries; each part can
 * be left out by its own `hide` property, and the title is left out unless asked for. For the
 * title, the text and the action, `render` asks the slot first. Without a slot the text falls back
 * to the property and then to a translation, and the action to `renderAction`. Only that built-in
 * button emits `action-click`; what comes in the slot `action` handles its own clicks.
 */
import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { Space } from '#kit/core/button/space.tsx'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import '#kit/core/theme.css'
import './empty-view.css'

/** What a panel shows when it has nothing to list */
export const EmptyView = defineComponent({
  name: 'EmptyView',
  mixins: [stringKey],
  props: {
    icon: { type: Object, default: () => ({ name: 'empty-view-default', sprite: true }) },
    iconClass: { type: String, default: '' },
    text: String,
    hideText: Boolean,
    actionText: String,
    hideIcon: Boolean,
    hideAction: Boolean,
    hideTitle: { type: Boolean, default: true },
    /** The look of the button: its property `suffix` */
    actionBtnSuffix: { type: String, default: 'main' },
  },
  emits: eventNames('action-click'),
  methods: {
    renderAction() {
      const press = (event: MouseEvent) => $emit(this, 'action-click', event)
      return (
        <Button
          suffix={this.actionBtnSuffix}
          orliId={partId(this, 'default-button')}
          onClick={press}
        >
          {{ default: () => this.actionText ?? this._i18n('common', 'create') }}
        </Button>
      )
    },
  },
  render() {
    // The default counts only for undefined: a `text` of '' stays empty and isn't translated.
    const { $slots, text = this._i18n('common', 'no_item') } = this
    // The button stands in only where the slot is absent. A slot that is given but renders nothing
    // still returns an array, so `??` keeps it.
    const action = () => $slots.action?.() ?? this.renderAction()
    return (
      <div class="v-empty-view">
        <div class="v-empty-view-box">
          {!this.hideIcon && <Icon class={['v-empty-view-icon', this.iconClass]} {...this.icon} />}
          {!this.hideTitle && <div class="v-empty-view-title">{$slots.title?.()}</div>}
          {!this.hideText && <p class="v-empty-view-text">{$slots.default?.() ?? text}</p>}
          {!this.hideAction && (
            <div class="v-empty-view-action">
              <Space spacing="dense">{{ default: action }}</Space>
            </div>
          )}
        </div>
      </div>
    )
  },
})
