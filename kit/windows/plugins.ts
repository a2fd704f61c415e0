/*
 * Groups the windows and their parts into plugins, so that an app can install just the groups it
 * uses. Most groups only list components; the ones for the message box and the about window also
 * set global properties. `childWindows` looks those up when it opens such a window without being
 * given a component, so listing the component alone isn't enough for it.
 */
import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { AboutWindow } from './about/about-window.tsx'
import { AboutWindowV2 } from './about/about-window-v2.tsx'
import { AppInstance } from './app/app-instance.ts'
import { AppWindow } from './app/app-window.tsx'
import { AppWindowHeader } from './app/app-window-header.tsx'
import { AppWizardWindow } from './app/app-wizard-window.tsx'
import { PageListAppWindow, PageListModule } from './app/page-list-app-window.tsx'
import { AppBar } from './app-bar/app-bar.tsx'
import { NavbarItem } from './app-bar/navbar-item.tsx'
import { WindowHeader, WindowHeaderToolWrapper } from './frame/window-header.tsx'
import { WindowResizable } from './frame/window-resizable.tsx'
import { MessageBoxWindow } from './message-box/message-box-window.tsx'
import { ModalListModule } from './modal/modal-list-module.tsx'
import { ModalWindow } from './modal/modal-window.tsx'
import { NotificationV2 } from './notify/notification-card.tsx'
import { NotifyContainer } from './notify/notify-container.tsx'
import { Wizard } from './wizard/wizard.tsx'
import { WizardFooter } from './wizard/wizard-footer.tsx'
import { WizardStep } from './wizard/wizard-step.tsx'
import { WizardWindow } from './wizard/wizard-window.tsx'

/**
 * Lists the message box and the about windows as components, but sets neither `$messageWindow` nor
 * `$aboutWindow`. Those come from the two plugins below.
 */
export const vWindowPlugin = makePlugin({
  components: [
    MessageBoxWindow,
    ModalWindow,
    WizardWindow,
    AboutWindow,
    AboutWindowV2,
    WindowHeader,
    WindowHeaderToolWrapper,
    WindowResizable,
    ModalListModule,
  ],
})

/** Windows and their manager open this message box when they are given none. */
export const vMessageBoxWindowPlugin = makePlugin({ components: MessageBoxWindow }, app => {
  // `getMsgBox` falls back on this property; without it and without a component of its own, it
  // returns undefined. If the app has no global properties, the assignment lands in a throwaway
  // object and changes nothing.
  Object.assign(getGlobalProperties(app) ?? {}, { $messageWindow: MessageBoxWindow })
})

export const vAboutWindowPlugin = makePlugin({ components: [AboutWindow, AboutWindowV2] }, app => {
  const windows = { $aboutWindow: AboutWindow, $aboutWindowV2: AboutWindowV2 }
  // `showAboutWindow` opens `$aboutWindow` and silently returns when that is missing.
  Object.assign(getGlobalProperties(app) ?? {}, windows)
})

export const vApplicationPlugin = makePlugin({
  components: [
    AppInstance,
    AppWindow,
    PageListAppWindow,
    PageListModule,
    AppWizardWindow,
    AppWindowHeader,
  ],
})
export const vWizardPlugin = makePlugin({ components: [Wizard, WizardStep, WizardFooter] })
/**
 * Makes the components known but creates no manager; for `useNotifyManager`, `NotifyManagerPlugin`
 * has to be installed as well.
 */
export const vNotificationV2Plugin = makePlugin({ components: [NotificationV2, NotifyContainer] })
export const vAppBarPlugin = makePlugin({ components: [AppBar, NavbarItem] })
