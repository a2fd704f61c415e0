import type { FunctionalComponent } from 'vue'
import { BreakpointButtonsGroup } from '#kit/core/button/breakpoint-buttons-group.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { ButtonGroup } from '#kit/core/button/button-group.tsx'
import { ButtonSplit } from '#kit/core/button/button-split.tsx'
import { buttonTypes } from '#kit/core/button/button-types.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import {
  vIconCopy,
  vIconDelete,
  vIconEdit,
  vIconMore,
  vIconSearch,
} from '#kit/core/icon/icon-registry.ts'
import { specimen } from './specimen.tsx'

type ButtonProps = Partial<InstanceType<typeof Button>['$props']>

const suffixes = ['grey', 'main', 'red', 'orange', 'green', 'cancel']
const tools = { Search: vIconSearch, Copy: vIconCopy, Edit: vIconEdit, Delete: vIconDelete }

const box = () => <div class="plain-box">What the button opens</div>

const button = (text: string, props?: ButtonProps) => (
  <Button key={text} {...props}>
    {{ default: () => text, dropdown: box }}
  </Button>
)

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
    Object.entries(tools).map(([name, svgIcon]) => (
      <Button key={name} type="styleless" display="icon" icon="tool" name={name} tooltip={name}>
        {{ icon: () => <Icon svgIcon={svgIcon} svgIconSet="set13" /> }}
      </Button>
    )),
    <ButtonSplit />,
    <Button display="icon-text">
      {{ icon: () => <Icon svgIcon={vIconEdit} />, default: () => 'Edit' }}
    </Button>,
    <Button type="styleless-dropdown" display="icon" icon="tool" name="More">
      {{ icon: () => <Icon svgIcon={vIconMore} svgIconSet="set13" />, dropdown: box }}
    </Button>,
  ]),
  specimen('Groups', [
    <ButtonGroup>
      {{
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
      <Icon svgIcon={vIconSearch} svgIconSet="set06" />,
    ],
    'dark',
  ),
]
