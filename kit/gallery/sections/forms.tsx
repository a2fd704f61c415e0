/*
 * Shows a form that reports what is missing, and below it a few single text inputs in different
 * states. Name, password, amount and note are tied to the component's data through twoWay, and the
 * key handed to twoWay is also the prop of the surrounding item, so both have to be renamed
 * together. Pressing Save runs submit, which waits for the form to validate and stores a sentence
 * in result; the output beside the button then shows it.
 */
import { defineComponent } from 'vue'
import {
  vButton as Button,
  vForm as Form,
  vFormItem as FormItem,
  vInput as Input,
} from '../../index.ts'
import { specimen } from './specimen.tsx'
import { twoWay } from './two-way.ts'

/**
 * One limit for the strength, the rule and the text of the rule, so that they can't drift apart.
 */
const leastLetters = 8

/**
 * A number has no length, so the value is made a string first. Seven characters are weak, eight
 * are strong; what the characters are doesn't matter here.
 */
const strength = (password: string | number) =>
  String(password).length < leastLetters
    ? { strength: 'weak', strengthText: 'Weak' }
    : { strength: 'strong', strengthText: 'Strong' }

const passwordRules = [
  {
    text: `At least ${leastLetters} characters`,
    // The exact counterpart of the test in strength: a password that is weak there fails here.
    check: (password: string | number) => `${password}`.length >= leastLetters,
  },
  { text: 'A digit', check: (password: string | number) => /\d/.test(`${password}`) },
]

export const FormsSection = defineComponent({
  name: 'FormsSection',
  data: () => ({
    name: '',
    password: '',
    amount: '12',
    note: 'A text area grows with its text.',
    search: 'A text that can be cleared',
    result: '',
  }),
  methods: {
    // The ref is filled once the form is mounted, which a click on the button inside it
    // presupposes. If validate rejects, result keeps its former text.
    async submit(): Promise<void> {
      const form = this.$refs.form as InstanceType<typeof Form>
      this.result = (await form.validate()) ? 'All is well.' : 'Something is missing.'
    },
  },
  render() {
    const fields = () => [
      <FormItem label="Name" prop="name" rules={{ required: true }}>
        {{ default: () => <Input {...twoWay(this, 'name')} placeholder="Required" /> }}
      </FormItem>,
      <FormItem label="Password" prop="password" rules={{ required: true }}>
        {{
          default: () => (
            <Input
              {...twoWay(this, 'password')}
              type="password"
              strengthChecker={strength}
              passwordRules={passwordRules}
            />
          ),
        }}
      </FormItem>,
      <FormItem label="Amount" prop="amount">
        {{ default: () => <Input {...twoWay(this, 'amount')} numberOnly /> }}
      </FormItem>,
      <FormItem label="Note" prop="note">
        {{ default: () => <Input {...twoWay(this, 'note')} type="textarea" autosize /> }}
      </FormItem>,
      <FormItem
        label="Taken"
        help="This name is taken."
        validateStatus="error"
        validateMessageDisplayMode="text"
      >
        {{ default: () => <Input modelValue="readme" /> }}
      </FormItem>,
      <FormItem>
        {{
          default: () => (
            <div class="form-end">
              <Button suffix="main" activeFormItem={false} onClick={this.submit}>
                {{ default: () => 'Save' }}
              </Button>
              <output>{this.result}</output>
            </div>
          ),
        }}
      </FormItem>,
    ]
    return [
      specimen(
        'A form that reports what is missing',
        <Form ref="form" class="gallery-form">
          {{ default: fields }}
        </Form>,
      ),
      specimen('Text fields', [
        <Input {...twoWay(this, 'search')} clearable fitContainer={false} />,
        <Input placeholder="Empty" fitContainer={false} />,
        <Input modelValue="Disabled" disabled fitContainer={false} />,
        <Input modelValue="Read only" readonly fitContainer={false} />,
      ]),
    ]
  },
})
