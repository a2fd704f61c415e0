import { defineComponent, type PropType } from 'vue'
import { provide } from '../provide.ts'
import type { ConfigGroup } from './config-manager.ts'

const groupProp = () => ({ type: Object as PropType<ConfigGroup>, default: () => ({}) })

/** One property for each group of components */
export const configProps = {
  icon: groupProp(),
  hasPopupContainer: groupProp(),
  window: groupProp(),
  tabs: groupProp(),
  dataTable: groupProp(),
  alertBar: groupProp(),
  popup: groupProp(),
  datePickerMenu: groupProp(),
  tableHeaderCell: groupProp(),
  messageBoxWindow: groupProp(),
  panel: groupProp(),
  wizard: groupProp(),
  button: groupProp(),
}

export const providerKey = 'config-provider'

/** Configures the components in its slot. It draws nothing of its own. */
export const ConfigProvider = defineComponent({
  name: 'ConfigProvider',
  mixins: [provide(providerKey)],
  inheritAttrs: false,
  props: configProps,
  render() {
    return this.$slots.default?.()
  },
})
