/*
 * Draws the kit's buttons in rows of specimens: by type, by colour, by state and size, with icons,
 * in groups and on a dark surface. Most of the buttons come from one small helper, and lists of
 * types and suffixes are mapped over it. Nothing here keeps state, so a function that returns the
 * specimens is enough.
 */
import type { FunctionalComponent } from 'vue'
import { buttonTypes } from '../../core/button/button-types.ts'
import {
  vBreakpointButtonsGroup as BreakpointButtonsGroup,
  vButton as Button,
  vButtonGroup as ButtonGroup,
  vButtonSplit as ButtonSplit,
  vIcon as Icon,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

type ButtonProps = Partial<InstanceType<typeof Button>['$props']>

/**
 * Crossed with four types in the colour specimens below, these six make 24 buttons.
 */
const suffixes = ['grey', 'main', 'red', 'orange', 'green', 'cancel']
/**
 * The key is the button's name and tooltip, the value the name of its icon.
 */
const tools = { Search: 'select-search', Copy: 'copy', Cut: 'cut', Edit: 'schedule-table-pen' }

const box = () => <div class="plain-box">What the button opens</div>

/**
 * The text is also the key, so texts must differ within one list. The dropdown slot is handed over
 * whatever the type, which lets one helper serve plain and dropdown buttons alike.
 */
const button = (text: string, props?: ButtonProps) => (
  <Button key={text} {...props}>
    {{ default: () => text, dropdown: box }}
  </Button>
)

/**
 * The empty string is a type of its own. As it would leave a button without text, type || 'plain'
 * supplies the label, and the title becomes 'Colours, plain'.
 */
export const ButtonsSection: FunctionalComponent = () => [
  specimen(
    'Types',
    buttonTypes.map(type => button(type || 'plain', { type })),
  ),
  ...(['', 'border', 'styleless', 'split'] as const).map(type =>
    specimen(
      `Colours, ${type || 'plain'}`,
      suffixes.map(suffix => button(suffix, { type, suffix })),
    ),
  ),
  specimen('States and sizes', [
    button('active', { active: true }),
    button('active, border', { type: 'border', active: true }),
    button('active, styleless', { type: 'styleless', active: true }),
    button('disabled', { disabled: true }),
    button('disabled, main', { suffix: 'main', disabled: true }),
    button('disabled, border', { type: 'border', disabled: true }),
    button('disabled, styleless', { type: 'styleless', disabled: true }),
    button('small', { size: 'small' }),
    button('small, main', { size: 'small', suffix: 'main' }),
    <div class="narrow">{button('A text that is longer than its button')}</div>,
  ]),
  specimen('Icons', [
    Object.entries(tools).map(([name, icon]) => (
      <Button key={name} type="styleless" display="icon" icon="tool" name={name} tooltip={name}>
        {{ icon: () => <Icon name={icon} svgIconSet="set13" /> }}
      </Button>
    )),
    <ButtonSplit />,
    <Button display="icon-text">
      {{ icon: () => <Icon name={tools.Edit} />, default: () => 'Edit' }}
    </Button>,
    <Button type="styleless-dropdown" display="icon" icon="tool" name="More">
      {{ icon: () => <Icon name="buttons-group-more" svgIconSet="set13" />, dropdown: box }}
    </Button>,
  ]),
  specimen('Groups', [
    <ButtonGroup>
      {{
        // Week alone is active, so the group shows a chosen button between two others.
        default: () =>
          ['Day', 'Week', 'Month'].map(name => button(name, { active: name === 'Week' })),
      }}
    </ButtonGroup>,
    <BreakpointButtonsGroup>
      {{ default: () => ['Share', 'Rename', 'Move'].map(name => button(name, { name })) }}
    </BreakpointButtonsGroup>,
  ]),
  specimen(
    'On dark surfaces',
    [
      (['', 'border', 'styleless', 'styleless-dropdown', 'split'] as const).map(type =>
        button(type || 'plain', { type, suffix: 'grey-inverse' }),
      ),
      <Icon name={tools.Search} svgIconSet="set06" />,
    ],
    'dark',
  ),
]
