/*
 * Draws the info store's tabs and the records of the active one, or a spinner while the store is
 * loading. The panel holds no state of its own: a click on a tab or on the close button changes
 * the store, and the new drawing follows from that. Texts are looked up unless they are marked as
 * translated, separately for tabs and for items.
 */
import { defineComponent, inject, withDirectives } from 'vue'
import { RichText } from '#kit/core/text/rich-text.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { i18nText } from '#om/strings/lookup.ts'
import { PanelClass } from '../panel-class.ts'
import { useInfoStore } from '../stores/info.ts'
import type { InfoItem, InfoTab } from '../types/item-config.ts'
import { eventBusKey } from '../viewer/event-bus.ts'
import { OMIconButton } from './icon-button.tsx'
import { OMLabelButton } from './label-button.tsx'
import { OMSpinner } from './spinner.tsx'
import './info-panel.css'

/** What is known about the file, in tabs along the edge of the view. */
export const OMInfoPanel = defineComponent({
  name: 'OMInfoPanel',
  setup() {
    // Works only below a component that provides the bus; without one, `close` would fail.
    const bus = inject(eventBusKey)!
    const info = useInfoStore()

    // Collapses first, then asks over the bus for the focus to move.
    const close = (): void => {
      info.collapseInfo()
      // The button can't keep the focus, and the viewer would hear no more keys.
      bus.emit('focus')
    }

    // Tabs are known by their index alone, both as key and as the active one, so two tabs may
    // share a title.
    const tabBar = () => (
      <div class="tab-bar">
        {info.info.map((tab, index) => (
          <OMLabelButton
            key={index}
            class={['tab-label', { 'tab-label-active': index === info.activeIdx }]}
            text={tabTitle(tab)}
            active={index === info.activeIdx}
            aria-current={index === info.activeIdx}
            onClick={() => info.setActiveIndex(index)}
          />
        ))}
      </div>
    )

    // The closed panel stays in the page; `inert` takes its buttons out of reach of keys and
    // screen readers meanwhile.
    return () => (
      <aside class={['info', PanelClass.INFO_PANEL, { shown: info.visible }]} inert={!info.visible}>
        <header class="info-head">
          <h2 class="info-title">{i18nText('toolbar', 'detailed_info')}</h2>
          {/* Named like the toolbar's button for the panel, which also closes it. */}
          <OMIconButton
            class="close"
            icon="icn-close"
            aria-label={i18nText('toolbar', 'detailed_info')}
            aria-expanded={true}
            onClick={close}
          />
        </header>
        {info.loading ? (
          <div class="spinner">
            <OMSpinner />
          </div>
        ) : (
          <div class="tab-panel">
            {tabBar()}
            <div class="tab-body">{info.activeRecords.map(infoRow)}</div>
          </div>
        )}
      </aside>
    )
  },
})

function tabTitle({ title, translated }: InfoTab): string {
  return translated ? title : i18nText('info', title)
}

/**
 * Draws one name and value pair. `lineClamp` reaches the style sheet as `--lines`, 2 when not
 * given, and the tooltips offer the full text only where it overflows. A string value is drawn as
 * it is; an object goes through `RichText`, which lets just `href` and `target` through and
 * reports a clicked link to `clickLink`, with null for a link without an id.
 */
function infoRow(item: InfoItem, index: number) {
  const name = item.translated ? item.name : i18nText('info', item.name)
  const lines = { '--lines': item.lineClamp ?? 2 }
  const text = valueText(item)
  const { value } = item
  return (
    <div key={index} class="tab-content-item">
      {withDirectives(
        <div class="tab-content-item-text tab-content-item-key" style={lines}>
          {name}
        </div>,
        [[tooltip, { content: name, overflowOnly: true }]],
      )}
      {withDirectives(
        <div class="tab-content-item-text tab-content-item-value" style={lines}>
          {typeof value === 'string' ? (
            text
          ) : (
            <RichText
              text={value.text}
              allowAttrs={['href', 'target']}
              onClick-link={(linkId, attributes) => value.clickLink?.(linkId ?? null, attributes)}
            />
          )}
        </div>,
        [[tooltip, { content: text, overflowOnly: true }]],
      )}
    </div>
  )
}

/** The value as plain text, or the tooltip of one that has links. A file's type may come as a key of the texts. */
function valueText({ name, value, translated }: InfoItem): string {
  // A value with links but no tooltip gives an empty text here, which is used for its tooltip only
  // and not for the row.
  if (typeof value !== 'string') return value.tooltip ?? ''
  return name === 'file_type' && !translated ? i18nText('file_type', value) : value
}
