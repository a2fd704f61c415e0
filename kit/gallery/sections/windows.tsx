/*
 * Shows modal windows, notices, an application bar and message boxes, mostly behind buttons. A
 * click calls a method of the section, which turns to the window or notice manager found on the
 * component; the calls are optional, so without a manager nothing opens. The two windows defined
 * here are handed over as components, and then act on themselves through a ref to their own frame.
 * Questions to the message box are awaited, and the answer is stored as text and shown beside the
 * buttons.
 */
import { type Component, defineComponent, markRaw } from 'vue'
import {
  vAppBar as AppBar,
  vButton as Button,
  type vMessageBoxWindow as MessageBoxWindow,
  vModalListModule as ModalListModule,
  vModalWindow as ModalWindow,
  vModuleListDivider as ModuleListDivider,
  vModuleListOption as ModuleListOption,
  vModuleListSection as ModuleListSection,
  vNavbarItem as NavbarItem,
  vWizard as Wizard,
  vWizardStep as WizardStep,
  vWizardWindow as WizardWindow,
} from '../../index.ts'
import { ApplicationSpecimens } from './applications.tsx'
import { specimen } from './specimen.tsx'

/**
 * Each name serves as key, as label and as the modelValue that ties an entry of the list to its
 * module.
 */
const pages = ['General', 'Sharing', 'Network']
/**
 * The title doubles as the code, so "Berlin" as region of the bar below matches the first entry.
 */
const regions = ['Berlin', 'Taipei'].map(title => ({ title, regionCode: title }))
const services = ['Mail', 'Photos'].map(title => ({ title, id: title }))

/** A window with pages, which opens another one above itself */
const SettingsWindow = defineComponent({
  name: 'SettingsWindow',
  methods: {
    // Opens the same component again, by the method of this window and not by the manager. The new
    // one has the same button, so this can go on to any depth.
    openAnother() {
      const window = this.$refs.window as InstanceType<typeof ModalWindow>
      window.openModalWindow(SettingsWindow)
    },
  },
  render() {
    const options = () => [
      <ModuleListSection display="Settings">
        {{
          default: () =>
            pages.map(page => <ModuleListOption key={page} modelValue={page} display={page} />),
        }}
      </ModuleListSection>,
      <ModuleListDivider />,
    ]
    // canLeave answers false for Sharing alone, which shows a page that refuses to be left;
    // General and Network let go.
    const content = () =>
      pages.map(page => (
        <ModalListModule key={page} modelValue={page} canLeave={() => page !== 'Sharing'}>
          {{
            default: () => (
              <div class="plain-box">
                <p>{page}</p>
                <Button onClick={this.openAnother}>
                  {{ default: () => 'Open another window' }}
                </Button>
              </div>
            ),
          }}
        </ModalListModule>
      ))
    const settings = {
      title: 'Settings',
      width: 560,
      height: 340,
      resizable: true,
      maximizable: true,
    }
    // The module given here has to be one of the pages, since it is matched by their modelValue.
    return (
      <ModalWindow ref="window" {...settings} showMaximize module="General">
        {{ 'module-options': options, default: content }}
      </ModalWindow>
    )
  },
})

const WelcomeWindow = defineComponent({
  name: 'WelcomeWindow',
  methods: {
    // Passed to the last step as its finished handler. The result of close is dropped on purpose,
    // as nothing here waits for it.
    close() {
      void (this.$refs.window as InstanceType<typeof WizardWindow>).close()
    },
  },
  render() {
    const text = (content: string) => ({ default: () => content })
    // The steps are chained by key: welcome leads to place, place to end. The last names no next
    // step and has a finished handler instead. A renamed stepKey must be changed in the step
    // before it too, and for the first one in activeStepKey.
    const steps = () => [
      <WizardStep stepKey="welcome" type="welcome" nextStepKey="place" headline="Welcome">
        {text('Three steps, and your files are where you want them.')}
      </WizardStep>,
      <WizardStep stepKey="place" nextStepKey="end" headline="A place for your files">
        {text('Projects/Summer')}
      </WizardStep>,
      <WizardStep stepKey="end" headline="All is ready" finished={this.close}>
        {text('Your files are on their way.')}
      </WizardStep>,
    ]
    const wizard = () => (
      <Wizard activeStepKey="welcome" stepCtStyle={{ minHeight: '160px' }}>
        {{ default: steps }}
      </Wizard>
    )
    return (
      <WizardWindow ref="window" title="Setting up">
        {{ default: wizard }}
      </WizardWindow>
    )
  },
})

type Box = InstanceType<typeof MessageBoxWindow>

/**
 * The key is the label of the button, and the order here is the order of the buttons. The values
 * are functions, so a box is asked when its button is clicked and not while the section is drawn.
 */
const questions: Readonly<Record<string, (box: Box) => Promise<unknown>>> = {
  Alert: box => box.alert('The file was moved', 'It is now in Projects.'),
  Confirm: box => box.confirm('Move the file?', 'Others will look for it in vain.'),
  Delete: box => box.confirmDelete('Delete 3 files?', 'This can not be undone.'),
  'Lost change': box => box.confirmLostChange(),
  Progress: box => box.progress('Copying', 37, 'Summer.mp4'),
  Password: box => box.password(),
}

/**
 * Spread onto the bar as properties, so the keys must be names of its properties.
 */
const appBar = {
  service: { name: 'Files' },
  username: 'Ann Lee',
  email: 'ann@example.com',
  region: 'Berlin',
  regionOptions: regions,
  serviceItems: services,
}

export const WindowsSection = defineComponent({
  name: 'WindowsSection',
  data: () => ({ answer: '', notices: 0 }),
  methods: {
    // markRaw keeps Vue from making the component definition reactive if the manager stores it in
    // reactive state.
    open(component: Component) {
      this.$windowManager?.openModalWindow(markRaw(component))
    },
    notify() {
      // Counted before the notice is made, so the first one is "Notice 1".
      this.notices += 1
      this.$notifyManager?.info(`Notice ${this.notices}`, 'A file was shared.')
    },
    fail() {
      // Sends the four errors in one go, without waiting between them, so the notices have to
      // share the space.
      for (const name of ['Plan', 'Budget', 'Report', 'Summer']) {
        const text = `${name} was not uploaded.`
        this.$notifyManager?.error('Upload failed', text)
      }
    },
    suggest() {
      const content = 'Others see at once what you change.'
      // The assertion keeps duration at the literal type false; without it the type would widen to
      // boolean.
      const notice = { title: 'Work together?', content, fbar: true, duration: false } as const
      this.$notifyManager?.suggest(notice)
    },
    // Takes one of the questions, runs it on the message box and waits for the user.
    async ask(question: (box: Box) => Promise<unknown>) {
      const box = this.$windowManager?.getMsgBox()
      // Any kind of result becomes text: true is shown as "true", and a box that resolves with
      // nothing as "undefined". The previous answer stays until the new one is there.
      if (box) this.answer = String(await question(box as unknown as Box))
    },
  },
  render() {
    return [
      specimen('Modal windows', [
        <Button onClick={() => this.open(SettingsWindow)}>{{ default: () => 'Settings' }}</Button>,
        <Button onClick={() => this.open(WelcomeWindow)}>{{ default: () => 'Wizard' }}</Button>,
      ]),
      specimen('Notices', [
        <Button onClick={this.notify}>{{ default: () => 'Show a notice' }}</Button>,
        <Button onClick={this.fail}>{{ default: () => 'Four at once' }}</Button>,
        <Button onClick={this.suggest}>{{ default: () => 'Suggest something' }}</Button>,
      ]),
      specimen(
        'The top of an application',
        <AppBar class="wide" {...appBar} hasSignin hasMore>
          {{
            'navbar-items': () => [<NavbarItem name="Mine" active />, <NavbarItem name="Shared" />],
            'more-dropdown': () => <div class="plain-box">More to do</div>,
          }}
        </AppBar>,
      ),
      <ApplicationSpecimens />,
      specimen('Questions', [
        ...Object.entries(questions).map(([name, question]) => (
          <Button key={name} onClick={() => void this.ask(question)}>
            {{ default: () => name }}
          </Button>
        )),
        <output>{this.answer}</output>,
      ]),
    ]
  },
})
