/*
 * Draws the gallery's section of small form controls, live ones beside ones with a fixed state. A
 * live control is bound by twoWay to a member of the component's data: render reads the member,
 * the control's update event writes it back, and that change causes the next render. Controls
 * bound to the same member therefore follow each other, as the two steppers do with copies and the
 * two live sliders with volume. The colour has a longer path, because a colour can also come from
 * a window that is opened and awaited.
 */
import { defineComponent } from 'vue'
import {
  vCheckbox as Checkbox,
  vColorCustomWindow as ColorCustomWindow,
  vColorPicker as ColorPicker,
  vCopyCutField as CopyCutField,
  vFileButton as FileButton,
  vInputSteppers as InputSteppers,
  type vModalWindow as ModalWindow,
  vOtpInput as OtpInput,
  vRadioGroup as RadioGroup,
  vSearchInput as SearchInput,
  vSegmentControl as SegmentControl,
  vSegmentItem as SegmentItem,
  vSlider as Slider,
  vToggle as Toggle,
} from '../../index.ts'
import { specimen } from './specimen.tsx'
import { twoWay } from './two-way.ts'

const sizes = [
  { value: 'small', text: 'Small' },
  { value: 'large', text: 'Large' },
  { value: 'huge', text: 'Huge', disabled: true },
]

/**
 * The number 10 becomes { value: 10, title: '10' }. The values lie within the 0 to 100 of the
 * stepper that offers them as its menu.
 */
const presets = [10, 50, 100].map(value => ({ value, title: `${value}` }))

/**
 * The keys are what twoWay accepts for this component, so a new live control needs its member here
 * first.
 */
const initial = {
  agreed: false,
  size: 'small',
  color: '#2F6FDE',
  file: '',
  code: '',
  view: 'list',
  volume: 40,
  copies: 5,
  query: '',
  isOn: true,
}

export const SmallControlsSection = defineComponent({
  name: 'SmallControlsSection',
  // Copied, so that no instance writes into the shared object. A shallow copy is enough while the
  // values are plain strings, numbers and booleans.
  data: () => ({ ...initial }),
  methods: {
    // Writes the same member as the picker's twoWay binding, so the event that comes last decides.
    resetColor(color: string): void {
      this.color = color
    },
    /** The picker only says that the person wants another colour. */
    async composeColor() {
      // Without a window manager this and the next steps yield undefined, and the colour stays as
      // it is.
      const opened = this.$windowManager?.openModalWindow(ColorCustomWindow)
      const window = opened?.window as InstanceType<typeof ModalWindow> | undefined
      // Goes on when the window has closed. The empty object keeps the destructuring from throwing
      // if there was no window or it closed without a result.
      const { color } = (await window?.whenClosed()) ?? {}
      // A window closed without a colour must not overwrite the present one.
      if (typeof color === 'string') this.color = color
    },
    renderViews() {
      // The extra properties are spread after value, so they add dot or disabled to a single
      // segment.
      const segment = (value: string, label: string, more: object = {}) => (
        <SegmentItem value={value} {...more}>
          {{ default: () => label }}
        </SegmentItem>
      )
      return (
        <SegmentControl {...twoWay(this, 'view')}>
          {{
            default: () => [
              segment('list', 'List'),
              segment('tiles', 'Tiles', { dot: true }),
              segment('map', 'Map', { disabled: true }),
            ],
          }}
        </SegmentControl>
      )
    },
  },
  render() {
    // An object of slots, handed to the search field as its sole child. The key is the name of the
    // slot.
    const panel = { 'advanced-panel': () => 'Finer settings of the owner' }
    return [
      specimen('Choices', [
        <Checkbox {...twoWay(this, 'agreed')}>{{ default: () => 'Agreed' }}</Checkbox>,
        <Checkbox indeterminate>{{ default: () => 'Some' }}</Checkbox>,
        <Checkbox modelValue disabled>
          {{ default: () => 'Always' }}
        </Checkbox>,
        <RadioGroup {...twoWay(this, 'size')} data={sizes} />,
        <Toggle {...twoWay(this, 'isOn')}>{{ suffix: () => 'Notices' }}</Toggle>,
        <Toggle modelValue loading />,
        <Toggle disabled />,
        this.renderViews(),
      ]),
      specimen('Numbers', [
        <InputSteppers {...twoWay(this, 'copies')} min={0} max={100} menu={presets} />,
        <InputSteppers {...twoWay(this, 'copies')} min={0} max={100} controlsType="up-down" />,
        <InputSteppers disabled />,
        <Slider {...twoWay(this, 'volume')} min={0} max={100} step={10} />,
        <Slider {...twoWay(this, 'volume')} min={0} max={100} withInput />,
        <Slider modelValue={3} min={0} max={10} disabled />,
      ]),
      specimen('Searching, copying, choosing a file or a colour', [
        <SearchInput {...twoWay(this, 'query')} advanced searchBtn resetBtn clearable>
          {panel}
        </SearchInput>,
        <CopyCutField modelValue="https://example.com/a/share" />,
        <FileButton
          fileName={this.file}
          clearable
          placeholder="No file"
          {...{ 'onUpdate:fileName': (name: string) => Object.assign(this, { file: name }) }}
        />,
        <FileButton display="icon" />,
        <ColorPicker
          {...twoWay(this, 'color')}
          onShowcustom={this.composeColor}
          onInput={this.resetColor}
        />,
        <ColorPicker modelValue="#2E9F57" alpha={0.5} disabled />,
      ]),
      specimen('A code that was sent', <OtpInput {...twoWay(this, 'code')} />),
    ]
  },
})
