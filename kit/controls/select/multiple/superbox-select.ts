import { type FunctionalComponent, h } from 'vue'
import { MultipleSelect } from './multiple-select.tsx'

/** A box of labels that are typed, without a list. */
export const SuperboxSelect: FunctionalComponent<InstanceType<typeof MultipleSelect>['$props']> & {
  componentName: string
} = (_props, { attrs, slots }) => {
  const defaults = { 'show-dropdown': false, 'hide-trigger': true, 'auto-add-label': true }
  return h(MultipleSelect, { ...defaults, ...attrs }, slots)
}

SuperboxSelect.componentName = 'SuperboxSelect'
SuperboxSelect.inheritAttrs = false
