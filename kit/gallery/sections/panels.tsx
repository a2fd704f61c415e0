/*
 * Shows containers, lists, text elements and small tools, grouped into specimens. The method
 * render puts the groups together and calls the other render methods, which read what is selected
 * or open from the component's data; their listeners write it back, and Vue renders again. The two
 * sets of tabs, the pages, the sliding box and the chosen folders have a field each, so that one
 * doesn't move another.
 */
import { defineComponent } from 'vue'
import {
  vA as A,
  vBlockquote as Blockquote,
  vButton as Button,
  vCode as Code,
  vDataView as DataViewList,
  vDivider as Divider,
  vDraggableResizable as DraggableResizable,
  vEditMenu as EditMenu,
  vEmptyView as EmptyView,
  vExpandableItem as ExpandableItem,
  vHeader as Header,
  vInfoBoard as InfoBoard,
  vInfoMask as InfoMask,
  vLi as Li,
  vList as List,
  vModuleList as ModuleList,
  vModuleListOption as ModuleListOption,
  vModuleListSection as ModuleListSection,
  vOverflowText as OverflowText,
  vP as P,
  vProgressBar as ProgressBar,
  vSlideUpDown as SlideUpDown,
  vTable as Table,
  vTabPane as TabPane,
  vTabs as Tabs,
  vTypoText as TypoText,
  vTypoTip as TypoTip,
  type ViewItem,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

/**
 * The display is the wording and the value identifies the action. Share has subItems, an example
 * of an action that leads to further ones.
 */
const textActions = [
  { display: 'Copy', value: 'copy' },
  { display: 'Look up', value: 'look-up' },
  {
    display: 'Share',
    value: 'share',
    subItems: [
      { display: 'As a link', value: 'link' },
      { display: 'As a file', value: 'file' },
    ],
  },
]

/**
 * A function, so that a new component gets a new array. The ids are the positions, from 0 for
 * Invoices to 4 for Plans; Locked, with id 2, is the disabled one.
 */
const folders = () =>
  ['Invoices', 'Letters', 'Locked', 'Pictures', 'Plans'].map(
    (name, id): ViewItem => ({ id, name, disabled: name === 'Locked' }),
  )

/**
 * Seven names, used as key, as tabKey and as title of a tab. The starting month has to be one of
 * them.
 */
const months = 'January February March April May June July'.split(' ')

export const PanelsSection = defineComponent({
  name: 'PanelsSection',
  // The starting page, Users, is an option inside the People section, which starts collapsed. The
  // cast of chosen is needed because a bare empty array would be inferred as never[].
  data: () => ({
    tab: 'general',
    month: 'January',
    page: 'Users',
    isOpen: false,
    folders: folders(),
    chosen: [] as unknown[],
  }),
  methods: {
    renderManyTabs() {
      const change = (key: string) => {
        this.month = key
      }
      const panes = () =>
        months.map(month => (
          <TabPane key={month} tabKey={month} tab={month}>
            {{ default: () => `What happened in ${month}` }}
          </TabPane>
        ))
      return (
        <div class="gallery-box">
          <Tabs modelValue={this.month} {...{ 'onUpdate:modelValue': change }} fbar={false}>
            {{ default: panes }}
          </Tabs>
        </div>
      )
    },
    renderPages() {
      // Makes an option whose key, value and label are the same text, unless more, spread last,
      // replaces them. Without content the spread of undefined adds nothing, so the option gets no
      // default slot at all; with content, as for Devices, further options are nested inside.
      const option = (page: string, more: object = {}, content?: () => unknown) => (
        <ModuleListOption key={page} modelValue={page} display={page} {...more}>
          {{ ...(content && { default: content }) }}
        </ModuleListOption>
      )
      // A ready object of slots, which is why it stands between single braces below.
      const folded = { default: () => ['Users', 'Groups'].map(page => option(page)) }
      const entries = () => [
        option('Overview'),
        <ModuleListSection display="People" collapsed>
          {folded}
        </ModuleListSection>,
        option('Devices', { collapsible: true }, () => ['Disks', 'Fans'].map(page => option(page))),
      ]
      return (
        <div class="gallery-box">
          <ModuleList
            {...{ tabindex: 0, 'aria-label': 'Pages' }}
            modelValue={this.page}
            onSelected={(page: string) => {
              this.page = page
            }}
          >
            {{ default: entries }}
          </ModuleList>
        </div>
      )
    },
    renderSlidingBox() {
      // Flips the present state, so two quick presses end where they began.
      const toggle = () => {
        this.isOpen = !this.isOpen
      }
      // Takes over the state that the box reports instead of flipping, so that a report of the
      // present state changes nothing.
      const update = (isOpen: boolean) => {
        this.isOpen = isOpen
      }
      return (
        <div class="gallery-column">
          <Button onClick={toggle}>{{ default: () => (this.isOpen ? 'Less' : 'More') }}</Button>
          <SlideUpDown expand={this.isOpen} {...{ 'onUpdate:expand': update }}>
            {{ default: () => <div class="plain-box">Press the button twice, quickly.</div> }}
          </SlideUpDown>
        </div>
      )
    },
    renderTabs() {
      const change = (key: string) => {
        this.tab = key
      }
      const rows = () => Array.from({ length: 20 }, (_, i) => <p>Line {i + 1}</p>)
      // General fills the slot scroll-body, People and Log the default one, and the disabled pane
      // none. The tabKeys are the values that tab is compared with, so its starting value has to
      // be among them.
      const panes = () => [
        <TabPane tabKey="general" tab="General">
          {{ 'scroll-body': rows }}
        </TabPane>,
        <TabPane tabKey="people" tab="People" error>
          {{ default: () => 'Who may open it' }}
        </TabPane>,
        <TabPane tabKey="off" tab="Not yet" disabled />,
        <TabPane tabKey="log" tab="Log">
          {{ default: () => 'What has happened' }}
        </TabPane>,
      ]
      return (
        <div class="gallery-box">
          <Tabs modelValue={this.tab} {...{ 'onUpdate:modelValue': change }}>
            {{ default: panes }}
          </Tabs>
        </div>
      )
    },
    renderFolders() {
      // Gets the whole selection, not the change to it: the ids replace the former ones, and their
      // number is shown after the list.
      const choose = (ids: unknown[]) => {
        this.chosen = ids
      }
      // Handed over by its own name, this function fills the slot item, so it can't be renamed
      // alone. Inside it, the same name means the folder taken from the slot's parameter.
      const item = ({ item }: { item: ViewItem }) => <div class="gallery-item">{item.name}</div>
      return (
        <div class="gallery-box">
          <DataViewList items={this.folders} singleSelect={false} onSelectedChange={choose}>
            {{ item, after: () => `${this.chosen.length} selected` }}
          </DataViewList>
        </div>
      )
    },
    renderBoard() {
      const slots = { default: () => 'Drag the upper edge.', title: () => 'Details' }
      return (
        <div class="gallery-box gallery-foot">
          <InfoBoard defaultExpand height={100}>
            {slots}
          </InfoBoard>
        </div>
      )
    },
    renderText() {
      // Wraps a text as a default slot, the form in which these components get their content:
      // text('code') gives { default: () => 'code' }.
      const text = (content: string) => ({ default: () => content })
      return (
        <div class="gallery-text">
          <Header text="A heading" level={2} baseUrl="/help" />
          <P>
            {{
              // The blanks belong to the strings, since the pieces of the array are put side by
              // side with nothing between them.
              default: () => [
                'A paragraph with a ',
                <A {...{ href: '#' }}>{text('link')}</A>,
                ', ',
                <TypoText strong>{text('strong words')}</TypoText>,
                ' and ',
                <TypoText code>{text('code')}</TypoText>,
                '.',
              ],
            }}
          </P>
          <List>
            {{ default: () => [<Li>{text('One point')}</Li>, <Li>{text('Another')}</Li>] }}
          </List>
          <Blockquote>{text('What somebody else has said')}</Blockquote>
          <Code>{{ default: () => <pre>const answer = 42</pre> }}</Code>
          <Divider />
          <Table>
            {{
              default: () => (
                <tbody>
                  <tr>
                    <th>Name</th>
                    <th>Size</th>
                  </tr>
                  <tr>
                    <td>Report</td>
                    <td>12 KB</td>
                  </tr>
                </tbody>
              ),
            }}
          </Table>
          {['info', 'warn', 'error'].map(type => (
            <TypoTip type={type}>{text('Something worth knowing')}</TypoTip>
          ))}
        </div>
      )
    },
  },
  render() {
    // Put into braces by its name, this fills the slot called detail of the three rows that open,
    // so renaming the constant alone would send the text to another slot.
    const detail = () => 'Everything about it'
    return [
      specimen('Tabs, a list to select from, and a board that grows', [
        this.renderTabs(),
        this.renderFolders(),
        this.renderBoard(),
      ]),
      specimen('More tabs than fit, pages under folded headings', [
        this.renderManyTabs(),
        this.renderPages(),
        this.renderSlidingBox(),
      ]),
      specimen('Rows that open', [
        <div class="gallery-column">
          <ExpandableItem title="Backup" summary="Finished an hour ago">
            {{ detail }}
          </ExpandableItem>
          <ExpandableItem title="Volume 1" summary="Healthy" expanded={false}>
            {{ detail }}
          </ExpandableItem>
          <ExpandableItem title="Volume 2" summary="Not mounted" disabled>
            {{ detail }}
          </ExpandableItem>
        </div>,
        <div class="gallery-box">
          <EmptyView />
        </div>,
        <div class="gallery-box">
          <InfoMask>
            {{ inner: () => 'What lies below', default: () => 'This part is being moved.' }}
          </InfoMask>
        </div>,
      ]),
      specimen('Actions over a text, a long name, progress', [
        <EditMenu items={textActions} />,
        <div class="gallery-narrow">
          <OverflowText content="A very long name of a quarterly report.docx" tailBeginWith="." />
        </div>,
        <ProgressBar title="Copying" percent={40} percentText="40%" info="3 of 8 files" />,
        <Button>{{ default: () => 'Beside them' }}</Button>,
      ]),
      specimen(
        'A box to drag and to resize',
        <div class="stage">
          <DraggableResizable left={20} top={20} width={160} height={80}>
            {{ default: () => <div class="plain-box movable">Drag me</div> }}
          </DraggableResizable>
        </div>,
      ),
      specimen('Text', this.renderText()),
    ]
  },
})
