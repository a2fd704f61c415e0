/*
 * Puts the whole pager together: the paging row from the mixed-in buttons on the left, and page
 * sizes, total and refresh on the right. It holds no state of its own; the current page lives in
 * the mixin, while a new page size and a refresh are just emitted for the owner to act on. Narrow
 * screens take parts away, and slots can replace the total or the entire right side.
 */
import { defineComponent, type VNode, withDirectives } from 'vue'
import { SingleSelect } from '#kit/controls/select/single-select.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconRefresh } from '#kit/core/icon/icon-registry.ts'
import { RichText } from '#kit/core/text/rich-text.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { pageButtons } from './page-buttons.tsx'
import { pressedOnRelease } from './press-on-release.ts'
import { totalText, totalTextFormats } from './total-text.ts'
import '#kit/core/theme.css'
import './pagination.css'

registerIcon('pagination-refresh', vIconRefresh)

/** px: room for three digits and the arrow */
const pageSizeWidth = 98

/** Switches the pages of a list, and tells how long the list is. */
export const Pagination = defineComponent({
  name: 'Pagination',
  mixins: [pageButtons],
  emits: eventNames('refresh'),
  computed: {
    totalText(): string {
      const { totalTextMode: mode, start, end, total, filteredCount, selectedCount } = this
      const defaults = totalTextFormats(this._i18n('common', 'selected'))
      const counts = { start, end, total, filteredCount, selectedCount }
      const words = {
        item: this._i18n('uicommon', 'item'),
        items: this._i18n('uicommon', 'items'),
      }
      // A format of the owner replaces the default of its own mode; modes that the owner leaves
      // out keep theirs.
      return totalText(this.totalTextFormat[mode] ?? defaults[mode], mode, counts, words)
    },
  },
  methods: {
    renderPerPage(): VNode | undefined {
      // A plain true offers no choice either, as it names no sizes.
      if (typeof this.itemsPerPage === 'boolean') return undefined
      // The select needs labels, so 25 becomes { label: '25', value: 25 }; options with a label of
      // their own pass unchanged.
      const options = this.itemsPerPage.map(choice =>
        typeof choice === 'number' ? { label: String(choice), value: choice } : choice,
      )
      return (
        <div class="items-per-page-wrapper">
          <span class="items-per-page-text">{this._i18n('common', 'items_perpage')}</span>
          <SingleSelect
            modelValue={this.pageSize}
            options={options}
            width={pageSizeWidth}
            activeFormItem={false}
            aria-label={this._i18n('common', 'items_perpage')}
            orliId={partId(this, 'per-page-select')}
            {...{ 'onUpdate:modelValue': this.changePageSize }}
          />
        </div>
      )
    },
    renderRefresh(): VNode | undefined {
      // Comes before the check for the hidden button: while loading, the spinner shows even where
      // there is no refresh button, and otherwise it takes the button's place.
      if (this.loading) return <SpinIcon />
      if (this.hideRefreshBtn) return undefined
      const label = this._i18n('common', 'refresh')
      const refresh = () => $emit(this, 'refresh')
      const button = {
        name: 'pagination-refresh',
        class: 'v-pagination-button v-pagination-refresh',
        svgIconSet: 'set13',
        role: 'button',
        tabindex: 0,
        ariaLabel: label,
        orliId: partId(this, 'pagination-refresh'),
        onClick: refresh,
        ...pressedOnRelease(refresh),
      }
      // The icon is no native button, so role, tabindex and the key handlers are set by hand.
      return withDirectives(<Icon {...button} />, [[tooltip, label]])
    },
    renderRight(): VNode {
      const { $slots } = this
      // An endless list has no total to tell. This also decides about the "total" slot, which is
      // not rendered when the total is hidden.
      const showsTotal = this.showTotal && !this.endless && !this.isAtOrBelow('hide-total-items')
      // The "right" slot shares the fate of the page sizes: where the screen is too narrow for
      // them, it goes too. The refresh button is tied to no breakpoint.
      return (
        <div class="v-pagination-right">
          {!this.isAtOrBelow('hide-per-page') && [this.renderPerPage(), $slots.right?.()]}
          {showsTotal &&
            ($slots.total?.() ?? (
              <div class="v-pagination-total">
                <RichText text={this.totalText} />
              </div>
            ))}
          {this.renderRefresh()}
        </div>
      )
    },
  },
  render() {
    // "less" is set by the mode or by a narrow screen, "rwd--less" by the narrow screen alone, so
    // styles can tell the two apart.
    const root = { class: ['v-pagination', { less: this.lessMode, 'rwd--less': this.isNarrow }] }
    return withDirectives(
      <div {...root}>
        {this.switchPage && this.renderPaging()}
        {this.$slots['right-wrapper']?.() ?? this.renderRight()}
      </div>,
      [[orliId]],
    )
  },
})
