import type { VNodeChild } from 'vue'
import { Portal } from '#kit/core/popup/portal.tsx'
import type { BaseSelect } from './base-select.ts'

type Members = InstanceType<typeof BaseSelect>

/** What a select must have for any popup. */
interface PopupOwner
  extends Pick<Members, '$el' | '$slots' | 'getContainerEl' | 'listAlignment' | 'isListShown'> {}

/** The same for the popup with a panel of its own. */
interface AdvancedOwner
  extends PopupOwner,
    Pick<
      Members,
      | 'showAdvanced'
      | 'advanced'
      | 'advancedType'
      | 'display'
      | 'dropdownStyle'
      | 'handlePanelKeydown'
    > {}

/** What the settings of its list are taken from. */
type ListOwner = Pick<
  Members,
  | 'dropdownStyle'
  | 'orliId'
  | 'id'
  | 'visibleOptions'
  | 'dropdownCls'
  | 'isLoading'
  | 'loadingText'
  | '_i18n'
  | 'notFoundText'
  | 'showNotFound'
  | 'innerMaxHeight'
  | 'valueField'
  | 'displayField'
  | 'getOptionTooltip'
  | 'virtualScrollbar'
  | 'virtualItemHeight'
  | 'virtualBufferSize'
>

/**
 * Content beside a select, in the element that takes its popups. Its box has no shape of its own: it
 * only tells the select which presses are still inside.
 */
function popup(
  select: PopupOwner,
  props: { readonly ref: string; readonly acquireZIndex?: boolean },
  content: () => VNodeChild,
  onKeydown?: (event: KeyboardEvent) => void,
) {
  const placement = {
    mountTo: select.getContainerEl(),
    anchor: select.$el,
    alignment: select.listAlignment,
    targetClass: 'v-select2-popup',
  }
  return (
    <Portal {...placement} {...props}>
      {{
        default: () => (
          // biome-ignore lint/a11y/noStaticElementInteractions: what is inside has the keys
          <div ref="popupContent" class="v-select2-popup-content" onKeydown={onKeydown}>
            {content()}
          </div>
        ),
      }}
    </Portal>
  )
}

/** The list, while it is open. */
export function listPopup(select: PopupOwner, content: () => VNodeChild): VNodeChild {
  return select.isListShown && popup(select, { ref: 'portal', acquireZIndex: true }, content)
}

/** The panel or menu of a select that has one, while it is open. */
export function advancedPopup(select: AdvancedOwner): VNodeChild {
  if (!select.showAdvanced || !select.advanced) return undefined
  const { $slots, display, advancedType } = select
  const content = () =>
    advancedType === 'menu' ? (
      $slots['advanced-menu']?.()
    ) : (
      <div class="v-select2-advanced" style={{ minWidth: select.dropdownStyle.width }}>
        {$slots['advanced-panel']?.({ display })}
      </div>
    )
  return popup(select, { ref: 'advanced-portal' }, content, select.handlePanelKeydown)
}

/** What both selects tell the list. */
export function listSettings(select: ListOwner) {
  return {
    style: select.dropdownStyle,
    orliId: select.orliId,
    fieldId: select.id,
    options: select.visibleOptions,
    dropdownCls: select.dropdownCls,
    loading: select.isLoading,
    loadingText: select.loadingText ?? select._i18n('uicommon', 'searching'),
    notFoundText: select.notFoundText,
    showNotFound: select.showNotFound,
    maxHeight: select.innerMaxHeight,
    valueField: select.valueField,
    displayField: select.displayField,
    getOptionTooltip: select.getOptionTooltip,
    virtualScrollbar: select.virtualScrollbar,
    virtualItemHeight: select.virtualItemHeight,
    virtualBufferSize: select.virtualBufferSize,
  }
}
