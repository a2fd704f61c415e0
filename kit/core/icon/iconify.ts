import { defineComponent, type PropType } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { ICON_TYPE, type IconType } from './icon-manager.ts'

/** For components that draw an icon of their own, in the way that the app or `iconType` says. */
export const iconify = defineComponent({
  props: {
    iconType: { type: String as PropType<IconType>, default: ICON_TYPE.FOLLOW_MANAGER },
  },
  computed: {
    innerIconType(): IconType | undefined {
      if (this.iconType !== ICON_TYPE.FOLLOW_MANAGER) return this.iconType
      return getAppProperties(this).$iconManager?.iconType
    },
    useSvgIcon(): boolean {
      return this.innerIconType === ICON_TYPE.SVG
    },
    useBkgIcon(): boolean {
      return this.innerIconType === ICON_TYPE.BKG
    },
  },
})
