import { defineComponent, type VNodeChild } from 'vue'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { flexProp, laysOutParts } from '../grid/flex-style.ts'
import type { Form } from './form.tsx'
import type { FormItem } from './form-item.tsx'

/** For rows that hold several form items under one label. Those items show no label of their own. */
export const sharedLabel = defineComponent({
  mixins: [
    provide('form-multiple-item', ['isComposite']),
    inject<'form', Provided<InstanceType<typeof Form>>>('form'),
  ],
  props: {
    label: String,
    disableLabel: Boolean,
    hideLabel: Boolean,
    indent: { type: [Number, String], default: 0 },
    labelFlex: flexProp,
    itemsWrapperFlex: flexProp,
  },
  data() {
    return {
      /** For apps; the rows themselves have their classes written out. */
      prefixCls: 'v-form',
      isComposite: true,
      fields: [] as InstanceType<typeof FormItem>[],
    }
  },
  methods: {
    ...laysOutParts,
    register(item: InstanceType<typeof FormItem>): void {
      this.fields.push(item)
    },
    unregister(item: InstanceType<typeof FormItem>): void {
      this.fields = this.fields.filter(other => other !== item)
    },
    /** Also true while the row has no items. */
    isDisabled(): boolean {
      return this.fields.every(item => item.isFieldDisabled)
    },
    /** The label and, beside or below it, the items. `ownClasses` are those of the kind of row. */
    renderLabelled(ownClasses: ClassValue, items: VNodeChild) {
      // The fields have no labels of their own, so the element around them is named.
      const group = this.label ? { role: 'group', 'aria-label': this.label } : {}
      return (
        <div
          class={['v-form-multi-wrapper', ownClasses, { 'hide-label': this.hideLabel }]}
          style={{ '--indent': Number(this.indent) }}
        >
          {this.renderLabel()}
          <div
            class="v-form-multi-item-wrapper"
            style={this.getFlexStyle(this.itemsWrapperFlex)}
            {...group}
          >
            {items}
          </div>
        </div>
      )
    },
    renderLabel() {
      const { $slots, label } = this
      if (this.hideLabel) return undefined
      return (
        <div
          class={['v-form-item-label', { disabled: this.isDisabled() || this.disableLabel }]}
          style={this.getFlexStyle(this.labelFlex)}
        >
          {$slots.label?.({ label }) ?? [
            $slots['label-before']?.(),
            // biome-ignore lint/a11y/noLabelWithoutControl: it names several, so it can't lead to one
            label && <label>{label}</label>,
            $slots['label-after']?.(),
          ]}
        </div>
      )
    },
  },
})
