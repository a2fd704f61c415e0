/*
 * Draws the toolbar's actions from the order that the configuration gives for the item's type. On
 * each render visibleOrder drops what doesn't show; a string that is left becomes a plain button,
 * a group becomes a button with a menu. Plain buttons and menu items both end in runAction, while
 * the list of other applications sends its event straight to the bus. The stores are read while
 * rendering, not once in setup. An ancestor has to provide the event bus.
 */
import { defineComponent, inject } from 'vue'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { MenuSubmenu } from '#kit/core/menu/menu-submenu.tsx'
import { i18nText } from '#om/strings/lookup.ts'
import { useConfigStore } from '../../stores/config.ts'
import { useItemStore } from '../../stores/item.ts'
import type { ActionGroup } from '../../stores/type-config.ts'
import { type ToolbarConfig, ViewerAction } from '../../types/viewer-action.ts'
import { eventBusKey } from '../../viewer/event-bus.ts'
import { externalOpenerLabel } from '../external-opener-label.ts'
import { defaultToolbarConfig, runAction, visibleOrder } from './toolbar-actions.ts'
import { OMToolbarButton } from './toolbar-button.tsx'

/** One button per action, or per group of actions with a menu. */
export const OMToolbarActionButtons = defineComponent({
  name: 'OMToolbarActionButtons',
  setup() {
    const bus = inject(eventBusKey)!
    const config = useConfigStore()
    const item = useItemStore()

    // The item's own configuration is spread last, so a field it sets wins over the default. Where
    // neither sets one, OMToolbarButton's prop defaults apply, such as the type "icon".
    const configOf = (action: string): ToolbarConfig => ({
      ...defaultToolbarConfig(action),
      ...item.getToolbarConfig(action),
    })

    const actionButton = (action: string) => {
      const { type, text, icon, btnSuffix } = configOf(action)
      return (
        <OMToolbarButton
          key={action}
          type={type}
          text={text}
          icon={icon}
          suffix={btnSuffix}
          disabled={!item.isActionEnabled(action)}
          onClick={() => runAction(bus, action)}
        />
      )
    }

    // The group arrives already filtered, so its key changes when one of its items appears or
    // goes, and Vue then makes the button and its menu anew.
    const groupButton = (group: ActionGroup) => (
      <OMToolbarButton
        key={group.items.join()}
        type={group.type}
        text={group.text ?? i18nText('toolbar', 'more')}
        icon={group.icon ?? 'icn-more'}
        suffix={group.btnSuffix}
        alignment="tr->br"
      >
        {{
          default: () => (
            <Menu orliId="more-menu" width="auto">
              {{
                // visibleOrder keeps openExternal in a group only if there are openers, so the
                // submenu made here has at least one entry.
                default: () =>
                  group.items.map(action =>
                    action === ViewerAction.OPEN_EXTERNAL ? openerMenu() : menuItem(action),
                  ),
              }}
            </Menu>
          ),
        }}
      </OMToolbarButton>
    )

    const menuItem = (action: string) => (
      <MenuItem
        key={action}
        orliId={`more-item-${action}`}
        title={configOf(action).text ?? ''}
        disabled={!item.isActionEnabled(action)}
        onClick={() => runAction(bus, action)}
      />
    )

    // Doesn't go through runAction, which has no event for openExternal and only warns: the event
    // needs the chosen opener as its payload.
    const openerMenu = () => (
      <MenuSubmenu
        key={ViewerAction.OPEN_EXTERNAL}
        orliId="view-item"
        title={i18nText('toolbar', 'view')}
        width="auto"
      >
        {{
          default: () =>
            item.externalOpener.map(opener => (
              <MenuItem
                key={opener.id}
                orliId={`opener-item-${opener.id}`}
                title={externalOpenerLabel(opener)}
                onClick={() => bus.emit('openExternal', opener)}
              />
            )),
        }}
      </MenuSubmenu>
    )

    // isActionVisible is handed over detached from its store, so it has to work without "this".
    return () =>
      visibleOrder(
        config.getToolbarActionOrder(item.type),
        item.isActionVisible,
        item.externalOpener.length > 0,
      ).map(entry => (typeof entry === 'string' ? actionButton(entry) : groupButton(entry)))
  },
})
