/*
 * Lays out form items side by side under the label that `sharedLabel` draws. The row's own `flex`,
 * or else the form's, selects a `Grid`, a `Row` or no container at all. The items inside read
 * `inFlexForm` through the injected row and wrap themselves in a `Col` when it is true, so
 * container and columns have to follow the same value.
 */
import { defineComponent, type PropType } from 'vue'
import type { Responsive } from '../grid/breakpoint-value.ts'
import type { Gap } from '../grid/gap.ts'
import { Grid } from '../grid/grid.tsx'
import { type Place, Row } from '../grid/row.tsx'
import './form-multiple-item.css'
import { sharedLabel } from './shared-label.tsx'

/** Form items side by side under one label. */
export const FormMultipleItem = defineComponent({
  name: 'FormMultipleItem',
  mixins: [sharedLabel],
  props: {
    /** The gap where the form has no grid or row: 6 px, 8 px or none */
    marginSize: { type: String as PropType<'small' | 'large' | 'none'>, default: 'small' },
    gap: {
      type: [Number, String, Array, Object] as PropType<Responsive<Gap>>,
      default: () => ['6px', '6px'],
    },
    flexWrap: { type: [Boolean, Object] as PropType<Responsive<boolean>>, default: false },
    flexAlign: [String, Object] as PropType<Responsive<Place>>,
    flexJustify: [String, Object] as PropType<Responsive<Place>>,
    flex: { type: String as PropType<'grid' | 'row' | 'follow-form'>, default: 'follow-form' },
  },
  computed: {
    innerFlex(): 'grid' | 'row' | boolean | undefined {
      // Without a form, 'follow-form' gives undefined, which is neither grid nor row, so the items
      // are drawn plainly.
      return this.flex === 'follow-form' ? this.form?.instance.flex : this.flex
    },
    inGridLayoutForm(): boolean {
      return this.innerFlex === 'grid'
    },
    // A form may say true instead of 'row'; both end up here.
    inRowLayoutForm(): boolean {
      return this.innerFlex === 'row' || this.innerFlex === true
    },
    inFlexForm(): boolean {
      return this.inGridLayoutForm || this.inRowLayoutForm
    },
    // Centres the items by default in a flex layout only; an explicit `flexAlign` wins.
    innerAlign(): Responsive<Place> | undefined {
      return this.flexAlign ?? (this.inFlexForm ? 'center' : undefined)
    },
    innerJustify(): Responsive<Place> | undefined {
      return this.flexJustify
    },
  },
  methods: {
    // False while no item has registered.
    isDirty(): boolean {
      return this.fields.some(item => item.isDirty)
    },
    // The slot is wrapped in a function so that `Grid` or `Row` can call it while drawing itself.
    // Without a container it is called at once, and `gap`, `flexWrap`, alignment and justification
    // have no effect.
    renderItems() {
      const slots = { default: () => this.$slots.default?.() }
      if (this.inGridLayoutForm) return <Grid gap={this.gap}>{slots}</Grid>
      if (!this.inRowLayoutForm) return slots.default()
      return (
        <Row
          gap={this.gap}
          flexWrap={this.flexWrap}
          align={this.innerAlign}
          justify={this.innerJustify}
        >
          {slots}
        </Row>
      )
    },
  },
  render() {
    return this.renderLabelled(
      { 'flex-form-multiple-item': this.inFlexForm },
      <div class={['v-form-multi-item', this.marginSize]}>{this.renderItems()}</div>,
    )
  },
})
