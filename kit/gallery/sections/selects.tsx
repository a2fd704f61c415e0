/*
 * Shows select components in many settings, from a plain list to a search with a delay, and in a
 * form that requires two choices. What is chosen lives in choices, which starts as a copy of
 * firstChoices and is tied to the selects through twoWay. The keys found and typed are tied to two
 * selects each, so these pairs share their choice. In the form, submit validates and stores a
 * verdict, and reset takes back both the fields and the verdict.
 */
import { defineComponent } from 'vue'
import {
  vButton as Button,
  vForm as Form,
  vFormItem as FormItem,
  vMultipleSelect as MultipleSelect,
  vSelectMultilineOption as SelectMultilineOption,
  vSingleSelect as SingleSelect,
  vSuperboxSelect as SuperboxSelect,
} from '../../index.ts'
import { specimen } from './specimen.tsx'
import { twoWay } from './two-way.ts'

const names = ['Amsterdam', 'Athens', 'Berlin', 'Bern', 'Lisbon', 'Madrid', 'Oslo', 'Paris', 'Rome']
/**
 * The value is the name in lower case, so the starting choices have to say 'berlin', not 'Berlin'.
 */
const cities = names.map(label => ({ label, value: label.toLowerCase() }))

/**
 * Options in groups, with the group's name as key. The values differ across the groups too, since
 * a choice holds a value without its group: 4 is Rome. For '-', as const keeps the literal type
 * instead of string.
 */
const byCountry = {
  Germany: {
    options: [
      { label: 'Berlin', value: 1 },
      { label: 'Hamburg', value: 2, disabled: true },
    ],
  },
  Italy: {
    options: [{ label: 'Milan', value: 3 }, '-' as const, { label: 'Rome', value: 4 }],
  },
}

const plans = [
  { label: 'Basic', value: 'basic', desc: 'For one person', useTick: true },
  { label: 'Team', value: 'team', desc: 'For up to twenty people who share files', useTick: true },
].map(plan => ({ ...plan, useComponent: SelectMultilineOption }))

/**
 * Labels count from 1 and values from 0, so the starting choice 4999 is Invoice 5000. The list is
 * made once for the module, not at each render.
 */
const invoices = Array.from({ length: 10_000 }, (_, i) => ({ label: `Invoice ${i + 1}`, value: i }))

/** Finds cities as a server would, some time later. */
async function findCities(text: string) {
  await new Promise(resolve => setTimeout(resolve, 400))
  // The text is put in lower case because the values are: 'BER' finds Berlin and Bern. An empty
  // text is part of any string and so finds all nine cities.
  return cities.filter(({ value }) => value.includes(text.toLowerCase()))
}

/**
 * The entries home and trips start empty, so that the form has something to report when it is sent
 * untouched.
 */
const firstChoices = {
  city: 'berlin',
  typed: 'oslo',
  grouped: 4,
  plan: 'team',
  found: undefined,
  invoice: 4999,
  visited: ['berlin', 'rome'],
  free: ['bern'],
  line: ['athens', 'paris'],
  results: [],
  words: [],
  home: undefined,
  trips: [],
}

export const SelectsSection = defineComponent({
  name: 'SelectsSection',
  // The copy gives an instance its own set of choices, but it is shallow: the arrays in it are
  // still those of firstChoices, so a new choice has to replace an array, not write into it.
  data: () => ({ choices: { ...firstChoices }, result: '' }),
  methods: {
    // The ref is filled once the output of renderForm is mounted. The old verdict stays until the
    // validation has settled.
    async submit(): Promise<void> {
      const form = this.$refs.form as InstanceType<typeof Form>
      this.result = (await form.validate()) ? 'All is well.' : 'Something is missing.'
    },
    // The verdict isn't a field of the form, so it has to be emptied by hand.
    reset(): void {
      const form = this.$refs.form as InstanceType<typeof Form>
      form.resetFields()
      this.result = ''
    },
    renderForm() {
      // Common to both fields; trips adds the type 'array' to it, as its value is a list.
      const required = { required: true, trigger: 'change' }
      const fields = () => [
        <FormItem label="Home" prop="home" rules={required}>
          {{ default: () => <SingleSelect {...twoWay(this.choices, 'home')} options={cities} /> }}
        </FormItem>,
        <FormItem label="Trips" prop="trips" rules={{ ...required, type: 'array' }}>
          {{
            default: () => <MultipleSelect {...twoWay(this.choices, 'trips')} options={cities} />,
          }}
        </FormItem>,
        <FormItem>
          {{
            default: () => (
              <div class="form-end">
                <Button suffix="main" activeFormItem={false} onClick={this.submit}>
                  {{ default: () => 'Save' }}
                </Button>
                <Button activeFormItem={false} onClick={this.reset}>
                  {{ default: () => 'Reset' }}
                </Button>
                <output>{this.result}</output>
              </div>
            ),
          }}
        </FormItem>,
      ]
      return (
        <Form ref="form" class="gallery-form">
          {{ default: fields }}
        </Form>
      )
    },
  },
  render() {
    // Spread into three selects, two of them bound to found and one to results. They are given no
    // options, so what they offer comes from findCities.
    const searched = { search: findCities, placeholder: 'Search for a city', clearable: true }
    return [
      specimen('One option: from a list, typed, in groups, with descriptions, found, of 10,000', [
        <SingleSelect {...twoWay(this.choices, 'city')} options={cities} />,
        <SingleSelect
          {...twoWay(this.choices, 'typed')}
          options={cities}
          editable
          clearable
          forceSelection
        />,
        <SingleSelect
          {...twoWay(this.choices, 'grouped')}
          options={byCountry}
          defaultOption="tick"
        />,
        <SingleSelect {...twoWay(this.choices, 'plan')} options={plans} />,
        <SingleSelect {...twoWay(this.choices, 'found')} {...searched} />,
        <SingleSelect
          {...twoWay(this.choices, 'invoice')}
          options={invoices}
          editable
          virtualScrollbar
        />,
      ]),
      specimen('Several: to edit, to use up, as a text, found, and words without a list', [
        <MultipleSelect
          {...twoWay(this.choices, 'visited')}
          options={cities}
          editLabel
          autoAddLabel
        />,
        <MultipleSelect {...twoWay(this.choices, 'free')} options={cities} hideSelected />,
        <MultipleSelect {...twoWay(this.choices, 'line')} options={cities} displayMode="text" />,
        <MultipleSelect {...twoWay(this.choices, 'results')} {...searched} />,
        <SuperboxSelect
          {...twoWay(this.choices, 'words')}
          placeholder="Words, each ended by a blank"
        />,
      ]),
      specimen('With a panel of its own, opened by an icon at either end', [
        <SingleSelect {...twoWay(this.choices, 'found')} {...searched} advanced>
          {{ 'advanced-panel': () => 'Whatever narrows the search' }}
        </SingleSelect>,
        <SingleSelect
          {...twoWay(this.choices, 'typed')}
          options={cities}
          advanced={{ icon: 'right' }}
        >
          {{ 'advanced-panel': () => 'Whatever helps to choose' }}
        </SingleSelect>,
      ]),
      specimen('Empty, disabled, wrong', [
        <SingleSelect options={cities} placeholder="Choose a city" />,
        <SingleSelect options={cities} modelValue="paris" disabled />,
        <MultipleSelect options={cities} modelValue={['paris', 'rome']} disabled />,
        <div class="has-error">
          <SingleSelect options={cities} placeholder="Required" />
        </div>,
      ]),
      specimen('In a form', this.renderForm()),
    ]
  },
})
