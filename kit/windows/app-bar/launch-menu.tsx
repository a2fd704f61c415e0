/*
 * Builds the menu of services as a plain function that returns a vnode, not as a component: texts,
 * automation ids and callbacks all come in through one `LaunchMenu` object. Both lists go through
 * `serviceItem`, so their entries look and act alike, and a choice goes back to the caller through
 * `onChoose`.
 */
import type { VNode } from 'vue'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuDivider } from '#kit/core/menu/menu-divider.tsx'
import { MenuGroup } from '#kit/core/menu/menu-group.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { iconBlock } from '../icon-block.tsx'

export interface Service {
  readonly id: string
  readonly title: string
  readonly iconUrl?: string
}

interface LaunchMenu {
  readonly services: readonly Service[]
  /** Listed below the others, under "Explore" */
  readonly otherServices: readonly Service[]
  readonly textOf: (key: string) => string
  /** For automation */
  readonly partId: (part: string) => string | undefined
  readonly onChoose: (service: Service) => void
  readonly onMoreProducts: () => void
}

/** px */
const menuWidth = 270

/** Leads from an application to the other services. */
export function launchMenu(menu: LaunchMenu): VNode {
  const { services, otherServices, textOf, partId } = menu
  const others = () =>
    otherServices.map((item, index) =>
      serviceItem(menu, item, `service-not-buy-menu-item-${index}`),
    )
  // Runs when the menu renders its slot. The group appears only if there are other services, while
  // the divider and the entry for more products stay even with both lists empty. Positions in the
  // ids count from 0 within each list, so the third service gets `serviceItem-menu-item-2`.
  const entries = () => [
    services.map((item, index) => serviceItem(menu, item, `serviceItem-menu-item-${index}`)),
    otherServices.length > 0 && (
      <MenuGroup
        class="v-app-bar-launch-menu-item-group"
        title={textOf('explore')}
        orliId={partId('launch-menu-group')}
      >
        {{ default: others }}
      </MenuGroup>
    ),
    <MenuDivider />,
    <MenuItem
      class="v-app-bar-launch-menu__action v-app-bar-launch-menu__more-product"
      title={textOf('more_products')}
      onClick={menu.onMoreProducts}
    />,
  ]
  return (
    <Menu width={menuWidth} class="v-app-bar-launch-menu" orliId={partId('launch-menu')}>
      {{ default: entries }}
    </Menu>
  )
}

function serviceItem({ partId, onChoose }: LaunchMenu, service: Service, part: string): VNode {
  // The service's id is also the Vue key, so it must be unique within its list. The automation id
  // follows the position instead, and moves to another service when the order changes.
  return (
    <MenuItem
      key={service.id}
      id={service.id}
      class="v-app-bar-launch-menu__item v-app-bar-launch-menu-item"
      orliId={partId(part)}
      onClick={() => onChoose(service)}
    >
      {{
        default: () => [
          iconBlock(service.iconUrl, 'v-app-bar-launch-menu-item__icon'),
          <span class="v-app-bar-launch-menu-item__title">{service.title}</span>,
        ],
      }}
    </MenuItem>
  )
}
