/*
 * Shows windows, wizards, about boxes and notices as applications on a host desktop would have
 * them. The exported component starts the demo host when it is created and stops it before it
 * goes. Its buttons mount applications and notices as apps of their own through the window
 * manager, while about boxes open as modal windows. A map remembers the running applications, so
 * that a second click opens the same one again instead of making another. Both applications name
 * their root's child with the ref app, which launch depends on.
 */
import { type Component, defineComponent } from 'vue'
import {
  vAboutWindow as AboutWindow,
  vAboutWindowV2 as AboutWindowV2,
  vAppInstance as AppInstance,
  vAppWizardWindow as AppWizardWindow,
  vButton as Button,
  vModuleListOption as ModuleListOption,
  vNotification as Notification,
  vPageListAppWindow as PageListAppWindow,
  vPageListModule as PageListModule,
  vPanel as Panel,
  vRadioGroup as RadioGroup,
  vSingleSelect as SingleSelect,
  vWizard as Wizard,
  vWizardStep as WizardStep,
} from '../../index.ts'
import { startDemoHost } from './demo-host.ts'
import { specimen } from './specimen.tsx'

const pages = ['Recent', 'Shared', 'Deleted']
const orders = ['Name', 'Date', 'Size'].map(text => ({ label: text, value: text }))

/** An application with pages. Its window comes back where it was. */
const FilesApplication = defineComponent({
  name: 'FilesApplication',
  data: () => ({ order: 'Name' }),
  methods: {
    // Every page reads and writes the same order, so a choice made on one page holds on the others
    // too.
    renderPage(page: string) {
      const order = {
        options: orders,
        modelValue: this.order,
        'onUpdate:modelValue': (value: unknown) => {
          this.order = String(value)
        },
      }
      const body = () => [<p>{page} files, sorted by</p>, <SingleSelect {...order} />]
      return (
        <PageListModule key={page} modelValue={page}>
          {{ default: () => <Panel>{{ 'content-body': body }}</Panel> }}
        </PageListModule>
      )
    },
  },
  render() {
    const options = () => pages.map(page => <ModuleListOption modelValue={page} display={page} />)
    // The value of module is one of the names in pages, which also serve as the modelValue of the
    // options and of the page modules. These have to agree for an option to lead to its page.
    const window = () => (
      <PageListAppWindow width={600} height={380} minWidth={420} resizable module="Recent">
        {{ 'module-options': options, default: () => pages.map(this.renderPage) }}
      </PageListAppWindow>
    )
    // The className equals a key in the demo host's FnMap, where the settings of this application
    // stand.
    return (
      <AppInstance ref="app" className="Files">
        {{ default: window }}
      </AppInstance>
    )
  },
})

const sources = [
  { text: 'This device', value: 'device' },
  { text: 'Another account', value: 'account' },
]

/** An application that is a wizard, and goes on as the person has chosen */
const ImportApplication = defineComponent({
  name: 'ImportApplication',
  data: () => ({ source: 'device' }),
  // The wizard's path depends on the data: the first step names the chosen source as its next
  // step, so 'device' leads to the folders and 'account' to the sign-in. Both then lead to 'end'.
  // A new source needs a step whose stepKey equals its value.
  render() {
    const source = {
      data: sources,
      modelValue: this.source,
      'onUpdate:modelValue': (value: unknown) => {
        this.source = String(value)
      },
    }
    const long = () => Array.from({ length: 12 }, (_, index) => <p>Folder {index + 1}</p>)
    // The window is looked up when the wizard finishes, not when this is drawn, since the ref is
    // filled only after mounting.
    const close = () =>
      void (this.$refs.window as InstanceType<typeof AppWizardWindow> | undefined)?.close()
    const steps = () => [
      <WizardStep stepKey="source" nextStepKey={this.source} headline="Where are your files?">
        {{ default: () => <RadioGroup {...source} /> }}
      </WizardStep>,
      <WizardStep stepKey="device" nextStepKey="end" headline="Choose folders">
        {{ default: long }}
      </WizardStep>,
      <WizardStep stepKey="account" nextStepKey="end" headline="Sign in to the other account">
        {{ default: () => 'We look for your files there.' }}
      </WizardStep>,
      <WizardStep stepKey="end" headline="All is ready" finished={close}>
        {{ default: () => 'Your files are on their way.' }}
      </WizardStep>,
    ]
    const wizard = () => (
      <Wizard activeStepKey="source" stepCtStyle={{ height: '240px' }}>
        {{ default: steps }}
      </Wizard>
    )
    const window = () => <AppWizardWindow ref="window">{{ default: wizard }}</AppWizardWindow>
    return (
      <AppInstance ref="app" className="Import">
        {{ default: window }}
      </AppInstance>
    )
  },
})

/**
 * The markup is encoded because a bare # in its colours would begin a fragment and cut the data
 * URL short.
 */
const icon = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 72 72"><rect width="72" height="72" rx="16" fill="#0b6bcb"/><path d="M18 24h14l5 6h17v20H18z" fill="#fff"/></svg>',
)}`

const about = {
  icon,
  copyrightYear: '2026',
  tosUrl: 'https://example.com/terms',
  privacyUrl: 'https://example.com/privacy',
}
const aboutWithVersion = {
  ...about,
  title: 'Files',
  subTitle: 'For teams',
  beta: true,
  tagline: 'All your files, wherever you are.',
  version: '1.2.0',
  releaseNotesUrl: 'https://example.com/notes',
  // Answers with the same number as version above for the normal release, 1.2.0, and with a higher
  // one, 1.3.0, for the beta.
  fetchVersion: async () => ({ newVersion: '1.2.0', betaVersion: '1.3.0' }),
}

type Props = Readonly<Record<string, unknown>>

/** What belongs to an application on a host desktop */
export const ApplicationSpecimens = defineComponent({
  name: 'ApplicationSpecimens',
  // The host is started while the data is made, so its globals are on window before anything here
  // is drawn or launched. The function that comes back removes them and is kept for beforeUnmount.
  data: () => ({
    stopHost: startDemoHost(),
    running: new Map<Component, InstanceType<typeof AppInstance>>(),
  }),
  beforeUnmount() {
    this.stopHost()
  },
  methods: {
    /** Mounts the component as an app of its own beside this one. */
    mount(component: Component, options: { props?: Props; onDestroy?: () => void }) {
      // Passing this app as the parent ties the new one to it, and the body as container keeps its
      // elements out of the section.
      return this.$windowManager!.createWindow(component, options.props, {
        parentApp: this.$.appContext.app,
        containerEl: document.body,
        onDestroy: options.onDestroy,
      })
    },
    /** Starts the application, or brings back its window. */
    launch(application: Component) {
      const running = this.running.get(application)
      if (running) {
        void running.open()
        return
      }
      // Taken before mounting, because the new window may move the focus. When the application is
      // destroyed, the focus goes back to this element.
      const opener = document.activeElement
      const onDestroy = () => {
        // Without this the map would keep an application that is gone, and the next launch would
        // try to open it instead of mounting a new one.
        this.running.delete(application)
        if (opener instanceof HTMLElement) opener.focus()
      }
      const { rootComponent } = this.mount(application, { onDestroy })
      // The application's root component is a wrapper; the instance that has open() is the
      // AppInstance under its ref.
      const app = rootComponent?.$refs.app as InstanceType<typeof AppInstance>
      this.running.set(application, app)
      void app.open()
    },
    showAbout(component: Component, props: Props) {
      this.$windowManager?.openModalWindow(component, props)
    },
    notify() {
      const props = { title: 'Backup', body: 'Do you want to <b>save</b> files every day?' }
      const { app, rootComponent } = this.mount(Notification, {
        props: { ...props, icon: 'suggestion', fbar: true },
      })
      const notice = rootComponent as InstanceType<typeof Notification>
      // The notice is an app of its own, so ending it means unmounting that app. The callback is
      // set before show, so that it is in place for as long as the notice can be seen.
      notice.setDestroyCallback(() => app?.unmount())
      notice.show()
    },
  },
  render() {
    const button = (text: string, act: () => void) => (
      <Button onClick={act}>{{ default: () => text }}</Button>
    )
    return specimen('Applications on a desktop', [
      button('Files', () => this.launch(FilesApplication)),
      button('Import', () => this.launch(ImportApplication)),
      button('About', () =>
        this.showAbout(AboutWindow, { ...about, name: 'Files', desc: 'For teams', isBeta: true }),
      ),
      button('About, with version', () => this.showAbout(AboutWindowV2, aboutWithVersion)),
      button('Notice of the desktop', this.notify),
    ])
  },
})
