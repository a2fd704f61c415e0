/*
 * Shows panels, paths, notices, cards and read-only details, most of them fed with fixed lists.
 * Three fields hold what can change: the last item clicked, the depth of the changing path and
 * whether its actions have arrived. Clicks write these fields, and the next render passes them
 * back to the breadcrumb and the output. Two render methods build the larger specimens, and render
 * puts them among the rest.
 */
import { defineComponent } from 'vue'
import {
  vAdvancePanelForm as AdvancePanelForm,
  vAdvancePanelGrid as AdvancePanelGrid,
  vAlertBar as AlertBar,
  vAvatar as Avatar,
  vBreadcrumb as Breadcrumb,
  vButton as Button,
  vCard as Card,
  vCheckbox as Checkbox,
  vFieldset as Fieldset,
  vPanel as Panel,
  vWhitetip as Whitetip,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

const tools = ['Open', 'Copy', 'Move', 'Rename', 'Share', 'Delete'].map(title => ({ title }))
/**
 * The divider stands between the fourth and the fifth tool: Open, Copy, Move, Rename, then Share
 * and Delete.
 */
const toolbar = {
  type: 'overflow',
  items: [...tools.slice(0, 4), { type: 'divider', id: 'line' }, ...tools.slice(4)],
}

/**
 * The id repeats the display text, and the changing path finds a clicked folder by it, so the
 * names must be unique.
 */
const path = ['Home', 'Projects', 'Summer', 'Pictures', 'Beach'].map(display => ({
  id: display,
  display,
}))

const columns = [
  { field: 'name', title: 'Name', sort: { disable: false } },
  { field: 'size', title: 'Size', tip: 'With all files inside' },
]
const files = [
  { name: 'Plan', size: '2 MB' },
  { name: 'Budget', size: '1 MB' },
]

const colors = ['grey', 'blue', 'green', 'orange', 'red']

export const ContainersSection = defineComponent({
  name: 'ContainersSection',
  // A depth of 3 shows Home, Projects and Summer.
  data: () => ({ clicked: '', depth: 3, hasActions: false }),
  methods: {
    /** A click on a folder goes there, and its actions arrive a moment later. */
    renderChangingPath() {
      // Clears the actions together with the change of depth, so the breadcrumb has to cope with
      // both a new path and a later change of its menu. The actions return after 300 ms.
      const visit = (depth: number) => {
        this.depth = depth
        this.hasActions = false
        setTimeout(() => {
          this.hasActions = true
        }, 300)
      }
      const actions = ['New folder', 'Rename'].map(display => ({ id: display, display }))
      return [
        <div class="wide">
          <Breadcrumb
            items={path.slice(0, this.depth)}
            actionMenuItems={this.hasActions && actions}
            onClickItem={(item: { id: string }) => {
              // The search runs over the whole path, not the visible part. A click on Projects
              // finds index 1 and sets the depth to 2, which leaves Home and Projects. An id that
              // is not a folder gives -1 and changes nothing.
              const index = path.findIndex(({ id }) => id === item.id)
              if (index >= 0) visit(index + 1)
            }}
          />
        </div>,
        <Button onClick={() => visit(Math.min(this.depth + 1, path.length))}>
          {{ default: () => 'Deeper' }}
        </Button>,
      ]
    },
    /** The toolbar goes while the person reads on; the notice stays over what scrolls below it. */
    renderReadingPanel() {
      // The index counts from 0 and the label from 1, so the rows run from Button 1 to Button 20.
      const controls = (index: number) => (
        <p key={index}>
          <Button type="border">{{ default: () => `Button ${index + 1}` }}</Button>{' '}
          <Checkbox>{{ default: () => 'A choice' }}</Checkbox>
        </p>
      )
      // The notice comes first in the scrolling body and the controls after it, since it has to
      // stay over focusable and painted elements as they pass beneath.
      const content = {
        tbar: () => <Button>{{ default: () => 'A tool' }}</Button>,
        'scroll-body': () => [
          <AlertBar affix icon suffix="orange" text="This stays over the controls." />,
          Array.from({ length: 20 }, (_, index) => controls(index)),
        ],
      }
      // The line above the panel keeps it from starting at the top of its box, so the notice's
      // place can't be taken from the box alone.
      return (
        <div class="resizable">
          <div>What stands above the panel</div>
          <Panel tbar={{ type: 'basic', transition: { action: 'scroll' } }} detectScroll>
            {content}
          </Panel>
        </div>
      )
    },
  },
  render() {
    const lines = Array.from({ length: 30 }, (_, index) => <p key={index}>Line {index + 1}</p>)
    // The slots are named after places in the panel: one at the right of the toolbar, one for the
    // body that scrolls.
    const panel = {
      'tbar-right': () => <Whitetip content="Drag the corner to make the panel narrow." />,
      'scroll-body': () => [
        <AlertBar affix icon suffix="blue" text="This stays in view." showClose />,
        lines,
      ],
    }
    // Serves both the toolbar, whose items have a title, and the breadcrumb, whose items have a
    // display text. An item with neither gives an empty string.
    const click = (item: { title?: string; display?: string }) => {
      this.clicked = item.title ?? item.display ?? ''
    }
    // Here actionMenuItems is passed as a bare true, while the changing path passes a list or
    // false; the two specimens cover both forms.
    return [
      specimen('A panel whose toolbar and path fold', [
        <div class="resizable">
          <Breadcrumb items={path} actionMenuItems onClickItem={click} />
          <Panel tbar={toolbar} detectScroll onClickToolbarItem={click}>
            {panel}
          </Panel>
        </div>,
        <output>{this.clicked}</output>,
      ]),
      specimen('A path that changes', this.renderChangingPath()),
      specimen('A toolbar that hides while the content scrolls', this.renderReadingPanel()),
      specimen(
        'Notices',
        colors.map(suffix => (
          <AlertBar
            key={suffix}
            suffix={suffix}
            icon
            text={`Something <b>${suffix}</b>`}
            actionType="link"
            actionText="Undo"
            showClose
          />
        )),
      ),
      specimen('What folds away', [
        <Card class="box" title="A card" expandable>
          {{ body: () => 'Its content slides.' }}
        </Card>,
        <Fieldset class="box" title="Part of a form">
          {{ default: () => 'Its fields' }}
        </Fieldset>,
      ]),
      specimen('Details to read', [
        <div class="box">
          <AdvancePanelGrid columns={columns} data={files} />
        </div>,
        <div class="box">
          <AdvancePanelForm fields={[{ name: 'owner' }, { name: 'place' }]}>
            {{
              'owner-label': () => 'Owner',
              'owner-value': () => 'Ann',
              'place-label': () => 'Place',
              'place-value': () => 'Projects/Summer',
            }}
          </AdvancePanelForm>
        </div>,
        <Avatar username="Ann Lee" size="small" />,
        <Avatar username="Bo Chen" showAccountSwitcher />,
        <Avatar username="Cleo" size="large" disabled />,
      ]),
    ]
  },
})
