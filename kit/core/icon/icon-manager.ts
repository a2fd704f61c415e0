import { type Component, reactive } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { remind } from '../console.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { makeManager, makeSymbol, notInstalled } from '../manager.ts'
import { makePlugin } from '../plugin.ts'

/** How an icon is drawn. */
export const ICON_TYPE = {
  /** An empty element that the style sheet paints, by the icon's classes */
  BKG: 'bkg-img',
  /** An SVG drawing inside the element */
  SVG: 'svg',
  /** As the app's icon manager says */
  FOLLOW_MANAGER: 'follow-manager',
  /** In neither way */
  UNKNOWN: 'unknown',
} as const

export type IconType = (typeof ICON_TYPE)[keyof typeof ICON_TYPE]

export function isIconType(type: unknown): type is IconType {
  return Object.values<unknown>(ICON_TYPE).includes(type)
}

/** How a component's icon is drawn: as `type` says, unless it leaves that to the app. */
export function iconTypeFor(component: ComponentInstance, type: IconType): IconType | undefined {
  if (type !== ICON_TYPE.FOLLOW_MANAGER) return type
  return getAppProperties(component).$iconManager?.iconType
}

export interface NamedIcon {
  readonly name: string
  readonly component?: Component
}

/** One table for the page: components enter the icons they use when their modules load. */
const icons = new Map<string, Component>()

export function findIcon(name: string | undefined): Component | undefined {
  return name ? icons.get(name) : undefined
}

/** Says how the icons of an app are drawn, and finds drawings by name. */
export class IconManager {
  readonly info = reactive<{ iconType: IconType }>({ iconType: ICON_TYPE.UNKNOWN })
  readonly registeredIcons: readonly NamedIcon[]
  /** Whether `registeredIcons` are in the table; they enter it when SVG icons are first wanted. */
  registered = false

  constructor({
    iconType = ICON_TYPE.BKG,
    icons = [],
  }: { iconType?: IconType; icons?: readonly NamedIcon[] } = {}) {
    if (!isIconType(iconType)) {
      const types = JSON.stringify(Object.values(ICON_TYPE))
      remind(`iconType ${iconType} is not valid type, please choose one of ${types}`)
    }
    this.registeredIcons = icons
    this.iconType = iconType
  }

  get iconType(): IconType {
    return this.info.iconType
  }

  set iconType(type: IconType) {
    this.info.iconType = type
    if (type !== ICON_TYPE.SVG || this.registered) return
    this.registered = true
    this.register(this.registeredIcons)
  }

  get icons(): Map<string, Component> {
    return icons
  }

  get(name: string | undefined): Component | undefined {
    return findIcon(name)
  }

  register(name: string | readonly NamedIcon[], component?: Component): void {
    IconManager.register(name, component)
  }

  static register(name: string | readonly NamedIcon[], component?: Component): void {
    const added = typeof name === 'string' ? [{ name, component }] : name
    for (const icon of added) if (icon.component) icons.set(icon.name, icon.component)
  }
}

/** Makes a drawing known to every icon of this name. */
export function registerIcon(name: string, component?: Component): void {
  IconManager.register(name, component)
}

export const iconSymbol = makeSymbol<IconManager>('iconManager')

export let useIconManager = notInstalled<IconManager>('IconManagerPlugin')

type IconManagerOptions = ConstructorParameters<typeof IconManager>[0]

export const IconManagerPlugin = makePlugin({}, (app, options?: IconManagerOptions) => {
  useIconManager = makeManager(app, '$iconManager', new IconManager(options), iconSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $iconManager?: IconManager
  }
}
