/*
 * Draws the bar across the top of a page from props and slots, and turns clicks and choices into
 * events. It keeps no state of its own: a chosen region or service is only reported, and the owner
 * has to change the props in answer. `render` decides which parts appear, by flags and by the
 * mobile breakpoint, and one method for each larger part builds it. The menus are passed down as
 * functions, to be called by the controls that open them.
 */
import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { Avatar } from '#kit/controls/avatar/avatar.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { type ListedItem, OverflowList } from '#kit/controls/overflow/overflow-list.tsx'
import type { SelectOption } from '#kit/controls/select/select-option.ts'
import { SingleSelect } from '#kit/controls/select/single-select.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconHamburger, vIconMore, vIconViewTile } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import { iconBlock } from '../icon-block.tsx'
import { AppProfileMenu } from './app-profile-menu.tsx'
import { launchMenu, type Service } from './launch-menu.tsx'
import './app-bar.css'

// The hamburger in `render` and the buttons of `renderIconButton` refer to these names.
registerIcon('app-bar-hamburger', vIconHamburger)
registerIcon('app-bar-more', vIconMore)
registerIcon('v-app-bar__launch', vIconViewTile)

interface Region {
  readonly regionCode: string
  readonly title: string
}

/**
 * Shared by both service lists. The factory gives each bar its own empty array.
 */
const services = { type: Array as PropType<readonly Service[]>, default: () => [] }

/**
 * Ties the regions to their heading: it is the `regionCode` of the group label and the `inGroup`
 * of each option, so both must use the same value.
 */
const regionGroup = 'data-center'
/** px */
const regionSelectWidth = 220

/** The top of an application's page. It reports what the person chooses. */
export const AppBar = defineComponent({
  name: 'AppBar',
  mixins: [stringKey, iconify],
  props: {
    hasAvatar: { type: Boolean, default: true },
    hasSignin: Boolean,
    hasLaunch: { type: Boolean, default: true },
    hasRegionSelector: { type: Boolean, default: true },
    hasMore: Boolean,
    /** What the page belongs to */
    service: {
      type: Object as PropType<{ readonly name?: string; readonly iconUrl?: string }>,
      default: () => ({}),
    },
    /** The services that the launch menu leads to */
    serviceItems: services,
    /** Further ones, which the menu lists under "Explore" */
    serviceItemsNotBuy: services,
    region: { type: String, default: '' },
    regionOptions: { type: Array as PropType<readonly Region[]>, default: () => [] },
    username: { type: String, default: '' },
    email: { type: String, default: '' },
    showHamburgerIcon: Boolean,
    mobileBreakpoint: mobileBreakpointProp,
    toolbarButtons: { type: Array as PropType<readonly ListedItem[]>, default: () => [] },
  },
  emits: eventNames(
    'click-signin',
    'click-service-item',
    'select-region',
    'click-hamburger',
    'click-logo',
    'click-more-products',
    'click-manage-profile',
  ),
  computed: {
    // On mobile the navigation, the region selector and the launch button are left out, whatever
    // their flags say; the toolbar, "more", the avatar and sign-in don't depend on it.
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
    // Puts a heading before the options. A single region `{ regionCode: 'us', title: 'US' }` gives
    // two entries: the label, then the region with `inGroup: 'data-center'` added.
    regions(): readonly SelectOption[] {
      const title = this._i18n('common', 'data_center')
      return [
        { type: 'group-label', title, regionCode: regionGroup },
        ...this.regionOptions.map(region => ({ ...region, inGroup: regionGroup })),
      ]
    },
  },
  methods: {
    // The select's value is of unknown type, so it is looked up instead of being cast. An unknown
    // code, or the region that is already current, emits nothing. Listeners receive the entry from
    // `regions`, which includes `inGroup`.
    chooseRegion(code: unknown): void {
      const region = this.regions.find(({ regionCode }) => regionCode === code)
      if (region && code !== this.region) $emit(this, 'select-region', region)
    },
    renderTitle(): VNode {
      const { $slots, service } = this
      const act = () => $emit(this, 'click-logo')
      // Where nobody listens, the keyboard needs no stop here.
      const isButton = this.$.vnode.props?.onClickLogo !== undefined
      // The listener is sought in the vnode's props because Vue keeps declared events out of
      // `$attrs`. Without one, a plain click handler remains, and none of the button's attributes
      // are added.
      const button = isButton ? iconAsButton(service.name ?? '', act) : { onClick: act }
      return (
        <div class="v-app-bar__title" {...button}>
          {iconBlock(service.iconUrl, 'v-app-bar__app-icon')}
          <span class="v-app-bar__app-name">{$slots['app-name']?.() ?? service.name}</span>
          {$slots.subtitle?.()}
        </div>
      )
    },
    // `modelValue` is bound to the `region` prop and not to a local copy, so the owner must update
    // that prop after 'select-region' for the two to agree.
    renderRegions(): VNode {
      const select = {
        width: regionSelectWidth,
        options: this.regions,
        displayField: 'title',
        valueField: 'regionCode',
        activeFormItem: false,
        'aria-label': this._i18n('common', 'data_center'),
        orliId: partId(this, 'single-select-region'),
        modelValue: this.region,
        'onUpdate:modelValue': this.chooseRegion,
      }
      return <SingleSelect {...select} />
    },
    // A `toolbar-buttons` slot replaces the overflow list as a whole. The other two slots only
    // draw its entries, and are renamed here to what `OverflowList` expects.
    renderToolbar() {
      const { $slots, toolbarButtons } = this
      const slots = {
        default: $slots['toolbar-buttons-item'],
        'overflow-item': $slots['toolbar-buttons-overflow-item'],
      }
      return (
        <div class={['v-app-bar__toolbar-buttons', { 'has-buttons': toolbarButtons.length > 0 }]}>
          {$slots['toolbar-buttons']?.() ?? (
            <OverflowList
              class="v-app-bar__toolbar-overflow-list"
              items={toolbarButtons}
              collapseDirection="start"
            >
              {slots}
            </OverflowList>
          )}
        </div>
      )
    },
    // The part's name decides the icon, class, label and automation id: 'launch' gives the class
    // `v-app-bar__launch` and the part `launch-button`. With an undefined `dropdown` the spread
    // adds nothing, so the button receives no such slot at all, instead of an empty one.
    renderIconButton(part: 'more' | 'launch', dropdown: (() => unknown) | undefined): VNode {
      const icon = () => (
        <Icon
          name={part === 'more' ? 'app-bar-more' : 'v-app-bar__launch'}
          class={`v-app-bar__${part}`}
          type={this.iconType}
        />
      )
      return (
        <Button
          type="styleless"
          display="icon"
          class="v-app-bar-icon-button"
          alignment="tr->br"
          aria-label={this._i18n('common', part === 'more' ? 'more' : 'more_products')}
          orliId={partId(this, `${part}-button`)}
        >
          {{ icon, ...(dropdown && { dropdown }) }}
        </Button>
      )
    },
    // Joins the menu to this bar: its callbacks become the bar's own events. `render` passes this
    // method on uncalled, which works because Vue binds methods to their component.
    renderLaunchMenu(): VNode {
      return launchMenu({
        services: this.serviceItems,
        otherServices: this.serviceItemsNotBuy,
        textOf: key => this._i18n('common', key),
        partId: part => partId(this, part),
        onChoose: service => $emit(this, 'click-service-item', service),
        onMoreProducts: () => $emit(this, 'click-more-products'),
      })
    },
    // All the bar's slots are handed on, so that an owner can fill the menu's `profile-menu-items`
    // from outside. An `email` left out arrives as an empty string, and since Vue applies defaults
    // only to undefined, the menu's sample address doesn't appear.
    renderAvatar(): VNode {
      const { username, email, $slots } = this
      const manage = () => $emit(this, 'click-manage-profile')
      const dropdown = () => (
        <AppProfileMenu {...{ username, email }} onClickManageProfile={manage}>
          {$slots}
        </AppProfileMenu>
      )
      return (
        <Avatar size="small" username={username} orliId={partId(this, 'avatar')}>
          {{ dropdown }}
        </Avatar>
      )
    },
    renderSignIn(): VNode {
      const text = this._i18n('common', 'sign_in')
      return (
        <Button
          suffix="main"
          orliId={partId(this, 'signin-button')}
          onClick={() => $emit(this, 'click-signin')}
        >
          {{ default: () => text }}
        </Button>
      )
    },
  },
  render() {
    const { $slots, isMobile } = this
    // One service in either list is enough for a menu.
    const hasServices = this.serviceItems.length + this.serviceItemsNotBuy.length > 0
    // The owner's slot comes before the built-in menu. With no slot and no services this is
    // undefined, and the launch button is drawn without a dropdown.
    const launch = $slots['launch-dropdown'] ?? (hasServices ? this.renderLaunchMenu : undefined)
    const hamburger = {
      name: 'app-bar-hamburger',
      class: 'v-app-bar__hamburger',
      svgIconSet: 'set13',
      // The kit's texts have no word for a menu.
      ...iconAsButton(this._i18n('common', 'more'), () => $emit(this, 'click-hamburger')),
    }
    // `withDirectives` works only while rendering, and here attaches `orliId` to the header
    // element itself.
    return withDirectives(
      <header class={['v-app-bar', { 'v-app-bar--mobile': isMobile }]}>
        {this.showHamburgerIcon && <Icon {...hamburger} />}
        {this.renderTitle()}
        {!isMobile && <nav class="v-app-bar__navbar-items-group">{$slots['navbar-items']?.()}</nav>}
        <div class="v-app-bar__right-toolbar">
          {!isMobile && this.hasRegionSelector && this.renderRegions()}
          {this.renderToolbar()}
          {this.hasMore && this.renderIconButton('more', $slots['more-dropdown'])}
          {!isMobile && this.hasLaunch && this.renderIconButton('launch', launch)}
          {this.hasAvatar && this.renderAvatar()}
          {this.hasSignin && this.renderSignIn()}
        </div>
      </header>,
      [[orliId]],
    )
  },
})
