/*
 * Renders the element that the spreadsheet is mounted in, with a notice above it when parts are
 * missing and the password question below it. The sheet's component lives in a store, and both the
 * redrawing of highlights and the hotkeys look it up there at the moment they need it. Whoever
 * holds this view reaches those two through what it exposes.
 */
import { defineComponent, shallowRef } from 'vue'
import { mountViewComponent } from '#om/framework/components/mount-view-component.ts'
import { useHighlightRedraw } from '#om/framework/components/use-highlight-redraw.ts'
import { createKeyMap } from '#om/framework/input/key-map.ts'
import { usePasswordQuestion } from '#om/framework/password/use-password-question.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { MissingPartsNotice } from './missing-parts-notice.tsx'
import { OMXlsxContent } from './om-xlsx-content.ts'
import { useMissingPartsStore, useXlsxPasswordStore, xlsxStores } from './stores.ts'
import './item-view.css'

/** A workbook, or the question for its password. */
export const ItemView = defineComponent({
  name: 'ItemView',
  setup(_props, { expose }) {
    const sheet = shallowRef<HTMLElement | null>(null)
    const missingParts = useMissingPartsStore()
    const renderPasswordQuestion = usePasswordQuestion(useXlsxPasswordStore())
    mountViewComponent(sheet, xlsxStores, OMXlsxContent, {}, { renderAfterConstruct: true })
    // The component is handed over as a function, because setup runs before the sheet's element
    // exists.
    const { redrawHighlights } = useHighlightRedraw(
      ItemType.XLSX,
      () => xlsxStores.useComponentStore().component,
    )
    // When a file opens, the viewer has the focus. The first key that is meant for cells moves it to the sheet.
    const passToSheet = (event: KeyboardEvent) =>
      xlsxStores.useComponentStore().component?.takeKey(event) ?? false
    // Until the component is in the store, the keys below give false and nothing reaches the
    // sheet.
    expose({
      redrawHighlights,
      hotkeyMap: createKeyMap({
        Up: passToSheet,
        Down: passToSheet,
        PageUp: passToSheet,
        PageDown: passToSheet,
        Home: passToSheet,
        End: passToSheet,
        'Mod-Home': passToSheet,
        'Mod-End': passToSheet,
        'Mod-A': passToSheet,
      }),
    })
    // The sheet's element is rendered in every state, also beside the password question, so the
    // ref keeps pointing to the same element.
    return () => (
      <div class={PanelClass.XLSX_VIEW}>
        {missingParts.tryAgain && <MissingPartsNotice tryAgain={missingParts.tryAgain} />}
        <div ref={sheet} class="sheet" />
        {renderPasswordQuestion()}
      </div>
    )
  },
})
