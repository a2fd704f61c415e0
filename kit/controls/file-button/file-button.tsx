import { defineComponent, type PropType, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconFolder } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { formatString } from '#kit/core/text/format-string.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { Input } from '../text-field/text-field.tsx'
import './file-button.css'

registerIcon('file-button-upload', vIconFolder)

/** What each arrangement consists of. */
const arrangements = {
  'input-button': { hasField: true, button: 'text' },
  'input-icon': { hasField: true, button: 'icon' },
  'icon-in-input': { hasField: true, button: undefined },
  button: { hasField: false, button: 'text' },
  icon: { hasField: false, button: 'icon' },
  custom: { hasField: false, button: undefined },
} as const

type Arrangement = keyof typeof arrangements

/** Lets the person choose files, whose names its owner keeps. It reads none of them. */
export const FileButton = defineComponent({
  name: 'FileButton',
  mixins: [stringKey, formComponentMixin, iconify],
  props: {
    disabled: Boolean,
    fileName: [String, Array] as PropType<string | readonly string[]>,
    accept: { type: String, default: '' },
    /** A folder is chosen, with all files in it. */
    webkitdirectory: Boolean,
    multiple: Boolean,
    display: { type: String as PropType<Arrangement>, default: 'input-button' },
    /** A name, or all properties of the icon */
    icon: { type: [String, Object] as PropType<string | object>, default: 'file-button-upload' },
    tooltip: Function as PropType<(files: readonly File[]) => TooltipValue>,
    placeholder: String,
    clearable: Boolean,
    /** Accepted from callers, without effect: `display` decides whether there is a field. */
    buttonOnly: Boolean,
  },
  // A form that is reset sends "update:model-value", also to a control whose value is `fileName`.
  emits: eventNames('files', 'change', 'update:file-name', 'update:model-value'),
  data: () => ({
    /** Tells the form item that the value is `fileName`, and not `modelValue`. */
    valueKey: 'fileName',
    files: [] as File[],
  }),
  computed: {
    names(): readonly string[] {
      const { fileName = [] } = this
      if (typeof fileName !== 'string') return fileName
      return fileName ? [fileName] : []
    },
    shownText(): string {
      if (typeof this.fileName === 'string' || this.names.length === 0) return this.names[0] ?? ''
      return formatString(this._i18n('uicommon', 'files_selected'), this.names.length)
    },
    tip(): TooltipValue {
      if (this.names.length === 0) return false
      if (this.tooltip) return this.tooltip(this.files)
      // Apps know this text with a blank at its end.
      return { content: `${this.names.join(this._i18n('common', 'comma'))} ` }
    },
  },
  methods: {
    getFileList(): readonly File[] {
      return this.files
    },
    getFile(): File | undefined {
      return this.files[0]
    },
    onClick(): void {
      if (!this.disabled) (this.$refs.chooser as HTMLInputElement).click()
    },
    handleChoice(): void {
      const chooser = this.$refs.chooser as HTMLInputElement
      this.files = [...(chooser.files ?? [])]
      // Otherwise the browser says nothing when the same file is chosen again.
      chooser.value = ''
      const names = this.files.map(file => file.name)
      $emit(this, 'files', this.files)
      this.emitNames(this.multiple ? names : names[0])
    },
    clear(): void {
      this.files = []
      this.emitNames('')
      $emit(this, 'files', [])
    },
    emitNames(names: string | readonly string[] | undefined): void {
      $emit(this, 'change', names)
      $emit(this, 'update:file-name', names)
    },
    renderIcon() {
      const icon =
        typeof this.icon === 'string' ? { name: this.icon, svgIconSet: 'set01' } : this.icon
      return <Icon type={this.iconType} {...icon} />
    },
    renderField() {
      const isOpener = this.display === 'icon-in-input'
      return (
        <Input
          class={['file-textfield', { 'icon-in-input': isOpener, clearable: this.clearable }]}
          activeFormItem={false}
          readonly
          inputAttrs={{ name: 'file-button', 'aria-label': this._i18n('uicommon', 'browse') }}
          placeholder={this.placeholder}
          modelValue={this.shownText}
          orliId={partId(this, 'input')}
          clearable={this.clearable}
          disabled={this.disabled}
          onClear={this.clear}
          onClick={isOpener ? this.onClick : undefined}
        >
          {isOpener ? { 'suffix-icons': this.renderIcon } : {}}
        </Input>
      )
    },
    renderButton(kind: 'text' | 'icon') {
      const text = this._i18n('uicommon', 'browse')
      return (
        <Button
          orliId={partId(this, 'btn')}
          activeFormItem={false}
          disabled={this.disabled}
          display={kind}
          aria-label={text}
          onClick={this.onClick}
        >
          {kind === 'icon' ? { icon: this.renderIcon } : { default: () => text }}
        </Button>
      )
    },
  },
  render() {
    const { display, disabled } = this
    const { hasField, button } = arrangements[display]
    const root = (
      <div class={['v-file-btn', { disabled, custom: display === 'custom' }]}>
        {display === 'custom' && this.$slots.custom?.({ openFileBrowser: this.onClick })}
        {hasField && this.renderField()}
        <input
          ref="chooser"
          class="file-input"
          type="file"
          accept={this.accept}
          multiple={this.multiple}
          // The types of the framework lack this attribute.
          {...{ webkitdirectory: this.webkitdirectory }}
          onChange={this.handleChoice}
        />
        {button && this.renderButton(button)}
      </div>
    )
    return withDirectives(root, [[orliId], [tooltip, this.tip]])
  },
})
