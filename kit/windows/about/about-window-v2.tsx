/*
 * Builds an about window on top of `ModalWindow`: it extends that component, replaces its header
 * and owner mask, and hands its own body to `renderFrame`. For administrators, mounting starts one
 * version check, whose outcome lands in `fetchStatus`; the render methods read that state and
 * choose between a spinner, a tick, an update notice or no status. The request itself comes from
 * the owner through `fetchVersion`, so the window knows only its result. Everyone else gets the
 * same window without the version block and without a request.
 */
import { cloneVNode, defineComponent, type PropType } from 'vue'
import { Whitetip } from '#kit/controls/info/whitetip.tsx'
import { consoleError } from '#kit/core/console.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconAboutTickBlue, vIconBetaLabelBlue } from '#kit/core/icon/icon-registry.ts'
import { RichText } from '#kit/core/text/rich-text.ts'
import { getHostSetting } from '#kit/services/host/host-desktop.ts'
import { comparePackageVersion } from '#kit/services/host/package-version.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { iconBlock } from '../icon-block.tsx'
import { maskOptionsOf } from '../manager/container-masks.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import { copyrightLine, externalLink, legalLinkProps, legalLinks } from './about-links.tsx'
import type { AvailableVersions } from './available-versions.ts'
import './about.css'

// Both names are registered when the module loads, before a render can ask for them by name.
registerIcon('about-beta-label-blue', vIconBetaLabelBlue)
registerIcon('about-tick-blue', vIconAboutTickBlue)

type FetchStatus = 'fetching' | 'update-available' | 'up-to-date' | 'failed'

/** The greater of the two; the beta version where they are equal. */
function newestVersion({ newVersion, betaVersion }: AvailableVersions): string | undefined {
  // A comparison needs two versions. With one absent or empty, the other is the answer; with
  // neither, the result is falsy, which `checkForUpdate` turns into 'failed'.
  if (!newVersion || !betaVersion) return newVersion || betaVersion
  return comparePackageVersion('>', newVersion, betaVersion) ? newVersion : betaVersion
}

/**
 * With the default of false, the `&&` in the body leaves out the whole element and not just its
 * text.
 */
const optionalText = { type: [Boolean, String] as PropType<string | false>, default: false }

/** Presents an application. Administrators also see its version, and whether there is a newer one. */
export const AboutWindowV2 = defineComponent({
  name: 'AboutWindowV2',
  extends: ModalWindow,
  props: {
    ...legalLinkProps,
    title: { type: String, default: '' },
    /** Small, after the name */
    subscript: optionalText,
    subTitle: optionalText,
    beta: Boolean,
    icon: { type: String, default: '' },
    tagline: { type: String, default: '' },
    version: { type: String, default: '' },
    fetchVersion: Function as PropType<() => Promise<AvailableVersions | undefined>>,
    releaseNotesUrl: { type: String, default: '' },
    copyrightYear: { type: String, default: () => String(new Date().getFullYear()) },
    width: { type: [String, Number], default: 700 },
    height: { type: [String, Number], default: 'auto' },
    draggable: { type: Boolean, default: false },
  },
  // Starting at 'fetching' lets the first render show the spinner, as the check begins only after
  // mounting.
  data: () => ({ fetchStatus: 'fetching' as FetchStatus }),
  computed: {
    showsVersion(): boolean {
      return Boolean(getHostSetting('is_admin'))
    },
  },
  mounted() {
    // The result is shown only inside the version block, so nobody else causes a request.
    if (this.showsVersion) void this.checkForUpdate()
  },
  methods: {
    // Leaves 'fetching' behind once the versions are in or the attempt has failed. An owner
    // without `fetchVersion` ends at 'failed' too, as the await then yields undefined.
    async checkForUpdate(): Promise<void> {
      let versions: AvailableVersions | undefined
      try {
        versions = await this.fetchVersion?.()
      } catch (error) {
        // The error goes no further: `versions` stays undefined and the code below settles the
        // status.
        consoleError('fetchVersion failed', this, error)
      }
      // For example, `{ newVersion: '1.2' }` makes '1.2' the candidate. Against an installed '1.0'
      // that is an available update; against '1.2' it is not greater, so the status is
      // 'up-to-date', as it also is when the installed version is ahead.
      const candidate = newestVersion(versions ?? {})
      if (!candidate) this.fetchStatus = 'failed'
      else if (comparePackageVersion('>', candidate, this.version)) {
        this.fetchStatus = 'update-available'
      } else this.fetchStatus = 'up-to-date'
    },
    /** Masks the whole container, and not only the window that has opened this one. */
    maskOwner(): void {
      // Shown as a component, or without a container to mask, there is nothing to do.
      if (this.isComponentType || !this.maskContainer) return
      const options = maskOptionsOf(this.maskContainer)
      // `maskCls` may be absent, a single class or a list. Wrapping and flattening gives one list
      // in each case: 'a' becomes ['a', 'v-about-window-v2-mask']. The options are copied in the
      // next call, so the object that `maskOptionsOf` gave keeps its own classes.
      const maskCls = [options.maskCls ?? [], 'v-about-window-v2-mask'].flat()
      this.doMaskContainer({ ...options, maskCls })
    },
    // Handles 'fetching' and 'up-to-date' by name and takes what remains for an available update.
    // 'failed' doesn't get here, because `renderVersion` leaves the status out; a further status
    // would need its own branch.
    renderStatus() {
      const about = (key: string) => this._i18n('about', key)
      if (this.fetchStatus === 'fetching') {
        return [about('check_for_update'), <SpinIcon class="about-window-v2-spin-icon" />]
      }
      if (this.fetchStatus === 'up-to-date') {
        return [about('update_up_to_date'), <Icon name="about-tick-blue" type="svg" />]
      }
      // The translated text carries markup, so it goes through `RichText`, with `href` let through
      // for its link.
      const tip = () => <RichText text={about('update_package_tip')} allowAttrs={['href']} />
      return [
        about('update_available'),
        <Whitetip size="small" content={false}>
          {{ default: tip }}
        </Whitetip>,
      ]
    },
    // A failed check removes only the status; the installed version and the release notes stay.
    // The brackets stand apart from each other because the notes between them are an element,
    // which is plain text where `releaseNotesUrl` is empty.
    renderVersion() {
      const notes = this._i18n('update', 'update_pxr_release_note')
      return (
        <div class="version-wrapper">
          {this.fetchStatus !== 'failed' && <div class="version-status">{this.renderStatus()}</div>}
          <div class="version-num">
            {`${this._i18n('update', 'version')}: ${this.version} (`}
            {externalLink(notes, this.releaseNotesUrl, 'release-notes link')}
            {')'}
          </div>
        </div>
      )
    },
    renderAbout() {
      const { $slots, beta, subscript, subTitle } = this
      // Only a fallback: a `badge` slot takes its place, even when `beta` is set. Without `beta`
      // it yields false, for which Vue shows nothing.
      const badge = () => beta && <Icon name="about-beta-label-blue" type="svg" />
      return (
        <div class="v-about-window-v2-body-wrapper">
          <div class="page-wrapper">
            {iconBlock(this.icon, 'icon-wrapper')}
            <div class="content-wrapper">
              <div class="title-wrapper">
                <span class="title">{this.title}</span>
                {subscript && <span class="subscript">{subscript}</span>}
                <span class="badge-wrapper">{$slots.badge?.() ?? [badge()]}</span>
              </div>
              {subTitle && <div class="sub-title">{subTitle}</div>}
              {this.showsVersion && this.renderVersion()}
              <div class="tagline-wrapper">{this.tagline}</div>
            </div>
          </div>
          <hr />
          <div class="footer-wrapper">
            <div class="footer-content">
              <div class="content-row">{legalLinks(this._i18n, this)}</div>
              {copyrightLine(this._i18n, this.copyrightYear)}
            </div>
          </div>
        </div>
      )
    },
    /** Without the title, which the body shows as the application's name. */
    renderHeader() {
      // Has to go through the options of `ModalWindow`: `this.renderHeader` is this very method
      // and would call itself without end.
      const header = ModalWindow.methods?.renderHeader.call(this)
      // Cloning overrides one prop and keeps the rest of the header as the modal made it. A
      // missing header is passed on as it is.
      return header && cloneVNode(header, { title: '' })
    },
  },
  // The title still goes to the frame as `label`, although the header's own title is emptied.
  // `renderAbout` is passed uncalled, for the frame to call.
  render() {
    return this.renderFrame({
      rootClass: 'v-about-window-v2',
      header: this.showHeader && this.renderHeader(),
      bodyClass: ['v-window-body', this.bodyCls],
      body: this.renderAbout,
      role: 'dialog',
      label: this.title,
    })
  },
})
