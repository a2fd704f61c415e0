import { defineComponent } from 'vue'
import { getHostText } from '#kit/services/host/host-desktop.ts'
import { getAppProperties } from '../app-properties.ts'
import { isServer } from '../build.ts'
import type { MixinWith } from '../mixin.ts'

/** Gives the text of a key in a section. Placeholders such as "{0}" stay as they are. */
type TextLookup = (section: string, key: string) => string

/**
 * Gives a component `_i18n`: the app's text manager where it is installed, else the host's texts. It
 * is there before the component's data are made, which may need a text.
 */
export const stringKey = defineComponent({
  beforeCreate() {
    const _i18n: TextLookup = getAppProperties(this).$i18n ?? findHostText
    Object.assign(this, { _i18n })
  },
}) as unknown as MixinWith<{ readonly _i18n: TextLookup }>

/** `_T` looks up the host's own texts. One that the host doesn't have shows as its section and key. */
function findHostText(section: string, key: string): string {
  return isServer ? '' : getHostText('_T', section, key) || `${section}:${key}`
}
