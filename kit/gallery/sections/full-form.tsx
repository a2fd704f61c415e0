/*
 * Puts many kinds of control into one form and lets a visitor send it or start again. The current
 * values live in one object; bind hands a control its value and a listener, and the listener swaps
 * in a copy of the object with one field changed, which renders the form anew. Send validates and
 * writes the outcome to result, Start again resets the fields and clears it. A field goes by the
 * same name in untouched, in rules and in the prop of its item.
 */
import { defineComponent, type VNodeChild } from 'vue'
import {
  vButton as Button,
  vCheckbox as Checkbox,
  vColorPicker as ColorPicker,
  vDatePicker as DatePicker,
  vFileButton as FileButton,
  vForm as Form,
  vFormItem as FormItem,
  type FormRules,
  vInput as Input,
  vInputSteppers as InputSteppers,
  vMultipleSelect as MultipleSelect,
  vOtpInput as OtpInput,
  vRadioGroup as RadioGroup,
  vScheduleField as ScheduleField,
  vSingleSelect as SingleSelect,
  vToggle as Toggle,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

/**
 * 'Mail' becomes { label: 'Mail', text: 'Mail', value: 'mail' }, so a starting value has to be in
 * lower case, as way is below.
 */
const options = (...labels: string[]) =>
  labels.map(label => ({ label, text: label, value: label.toLowerCase() }))

const countries = options('Austria', 'Belgium', 'Denmark', 'Italy')
const interests = options('Music', 'Sport', 'Travel')
const ways = options('Mail', 'Phone')

/**
 * The starting values, and through their keys also the list of fields. Instances of the section
 * share this object, so bind has to go on replacing it rather than writing into it.
 */
const untouched = {
  name: '',
  // Not undefined: a select keeps the typed text of a value that isn't known.
  country: null,
  interests: [],
  birthday: undefined,
  reachable: undefined,
  way: 'mail',
  copies: 1,
  color: '#2F6FDE',
  picture: '',
  code: '',
  hasNews: false,
  agreed: false,
}

type Field = keyof typeof untouched

/**
 * The keys are plain strings to the compiler, so one that matches no field goes unnoticed. For
 * agreed, true is the sole permitted value, since false is a value too and not a missing one.
 */
const rules: Readonly<Record<string, FormRules>> = {
  name: { required: true },
  country: { required: true, trigger: 'change' },
  interests: { required: true, type: 'array', trigger: 'change' },
  birthday: { required: true, type: 'date', trigger: 'change' },
  picture: { required: true, trigger: 'change' },
  code: { required: true, len: 6, message: 'The code has six digits.' },
  agreed: { type: 'enum', enum: [true], trigger: 'change', message: 'Please agree first.' },
}

/** Every control that a form can hold, in one form that validates, reports and resets */
export const FullFormSection = defineComponent({
  name: 'FullFormSection',
  // Widened to unknown because the types of the literal are too narrow for what the controls send:
  // country would accept nothing but null.
  data: () => ({ values: untouched as Readonly<Record<Field, unknown>>, result: '' }),
  methods: {
    getForm(): InstanceType<typeof Form> {
      return this.$refs.form as InstanceType<typeof Form>
    },
    // Two-way binding by hand. bind('picture', 'fileName') gives fileName and 'onUpdate:fileName',
    // for a control whose value isn't called modelValue.
    bind(field: Field, member = 'modelValue') {
      return {
        [member]: this.values[field],
        // The object is read when the event comes, not when the control was rendered, so two
        // changes in a row both last.
        [`onUpdate:${member}`]: (value: unknown) => {
          this.values = { ...this.values, [field]: value }
        },
      }
    },
    async submit(): Promise<void> {
      this.result = (await this.getForm().validate()) ? 'All is well.' : 'Something is missing.'
    },
    // The result isn't a field of the form, so it is cleared separately; otherwise the old verdict
    // would stay beside a fresh form.
    reset(): void {
      this.getForm().resetFields()
      this.result = ''
    },
    renderField(field: Field, label: string, control: () => VNodeChild) {
      return (
        <FormItem key={field} label={label} prop={field}>
          {{ default: control }}
        </FormItem>
      )
    },
    renderFields() {
      // Vue binds methods to their instance, so they keep their this when taken out of it. The
      // same holds for those passed on as slots or listeners.
      const { bind, renderField } = this
      return [
        renderField('name', 'Full name', () => <Input {...bind('name')} />),
        renderField('country', 'Country', () => (
          <SingleSelect {...bind('country')} options={countries} />
        )),
        renderField('interests', 'Interests', () => (
          <MultipleSelect {...bind('interests')} options={interests} />
        )),
        renderField('birthday', 'Birthday', () => <DatePicker {...bind('birthday')} />),
        renderField('reachable', 'Reachable', () => <ScheduleField {...bind('reachable')} />),
        renderField('way', 'Answer by', () => <RadioGroup {...bind('way')} data={ways} />),
        renderField('copies', 'Copies', () => (
          <InputSteppers {...bind('copies')} min={1} max={9} />
        )),
        renderField('color', 'Colour', () => <ColorPicker {...bind('color')} />),
        renderField('picture', 'Picture', () => (
          <FileButton {...bind('picture', 'fileName')} clearable />
        )),
        renderField('code', 'Code', () => <OtpInput {...bind('code')} />),
        renderField('hasNews', 'News', () => <Toggle {...bind('hasNews')} />),
        renderField('agreed', 'Terms', () => (
          <Checkbox {...bind('agreed')}>{{ default: () => 'I agree' }}</Checkbox>
        )),
        <FormItem key="end">{{ default: this.renderEnd }}</FormItem>,
      ]
    },
    renderEnd() {
      const button = (label: string, press: () => unknown, suffix?: string) => (
        <Button suffix={suffix} activeFormItem={false} onClick={press}>
          {{ default: () => label }}
        </Button>
      )
      return (
        <div class="form-end">
          {button('Send', this.submit, 'main')}
          {button('Start again', this.reset)}
          <output>{this.result}</output>
        </div>
      )
    },
  },
  render() {
    return specimen(
      'Every control in one form',
      <Form ref="form" class="gallery-form" rules={rules} validateMessageDisplayMode="text">
        {{ default: this.renderFields }}
      </Form>,
    )
  },
})
