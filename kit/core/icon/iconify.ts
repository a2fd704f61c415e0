import { defineComponent, type PropType } from 'vue'
import { ICON_TYPE, type IconType, iconTypeFor } from './icon-manager.ts'

/** For components that draw an icon of their own, in the way that the app or `iconType` says. */
export const iconify = defineComponent({
  props: {
    iconType: { type: String as PropType<IconType>, default: ICON_TYPE.FOLLOW_MANAGER },
  },
  computed: {
    innerIconType(): IconType | undefined {
      return iconTypeFor(this, this.iconType)
    },
    useSvgIcon(): boolean {
      return this.innerIconType === ICON_TYPE.SVG
    },
    useBkgIcon(): boolean {
      return this.innerIconType === ICON_TYPE.BKG
    },
  },
})
