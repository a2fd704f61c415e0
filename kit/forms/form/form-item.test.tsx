import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type App, createApp, defineComponent, nextTick, ref, type VNodeChild } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { AsyncValidatorError } from './async-validator-error.ts'
import { Form } from './form.tsx'
import { FormItem } from './form-item.tsx'

/** The smallest control that a form item can watch. */
const Field = defineComponent({
  name: 'Field',
  mixins: [formComponentMixin],
  props: { modelValue: String, disabled: Boolean },
  emits: ['update:model-value'],
  render() {
    return (
      <input
        value={this.modelValue}
        onInput={event => {
          $emit(this, 'update:model-value', (event.target as HTMLInputElement).value)
        }}
        onBlur={this.onBlur}
      />
    )
  },
})

let host: HTMLElement
let app: App

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  host = document.body.appendChild(document.createElement('div'))
})

afterEach(() => {
  app.unmount()
  host.remove()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function show(render: () => VNodeChild) {
  app = createApp({ render })
  app.use(i18nPlugin).use(BreakpointManagerPlugin).use(PopupManagerPlugin)
  await app.config.globalProperties.$changeLang?.('enu')
  app.mount(host)
}

const control = () => host.querySelector('.v-form-item-control')!
/** Waits: the validator's module is loaded for the first rule. */
const status = (name: string) =>
  vi.waitFor(() => expect(control().className).toBe(`v-form-item-control ${name}`))
const input = () => host.querySelector('input')!

function type(text: string) {
  input().value = text
  input().dispatchEvent(new Event('input'))
}

describe('a form item', () => {
  it('checks its control when the focus leaves it', async () => {
    const value = ref('')
    const item = ref<InstanceType<typeof FormItem>>()
    await show(() => (
      <FormItem ref={item} prop="name" label="Name" rules={{ required: true }}>
        {{ default: () => <Field modelValue={value.value} /> }}
      </FormItem>
    ))
    input().dispatchEvent(new Event('blur'))
    await vi.advanceTimersByTimeAsync(250)
    await status('has-error')
    expect(item.value!.validateMessage).toBe('This field is required.')
    value.value = 'Ann'
    await nextTick()
    input().dispatchEvent(new Event('blur'))
    await vi.advanceTimersByTimeAsync(250)
    await status('has-success')
  })

  it('checks once for a change and the blur that follows at once', async () => {
    const value = ref('')
    const ran: string[] = []
    const rule = (trigger: string) => ({ trigger, validator: () => ran.push(trigger) > 0 })
    await show(() => (
      <FormItem prop="name" rules={[rule('change'), rule('blur'), rule('change blur')]}>
        {{
          default: () => (
            <Field
              modelValue={value.value}
              {...{ 'onUpdate:modelValue': (text: string) => (value.value = text) }}
            />
          ),
        }}
      </FormItem>
    ))
    type('Ann')
    await vi.advanceTimersByTimeAsync(249)
    input().dispatchEvent(new Event('blur'))
    await vi.advanceTimersByTimeAsync(250)
    await status('has-success')
    expect(ran).toEqual(['blur', 'change blur'])
  })

  it('shows what it is told about a control that it does not watch', async () => {
    const item = ref<InstanceType<typeof FormItem>>()
    await show(() => (
      <FormItem ref={item} hideLabel registerKey="key-for-prevent-validate">
        {{ default: () => <Field modelValue="secret" /> }}
      </FormItem>
    ))
    expect(item.value!.field).toBeNull()
    item.value!.setInvalid()
    await nextTick()
    expect(control().className).toBe('v-form-item-control has-error')
    expect(item.value!.isPopupDisabled).toBe(true)
    expect(host.querySelector('.v-form-item-label')).toBeNull()
  })

  it('keeps the answer of the newest check, whichever ends last', async () => {
    const item = ref<InstanceType<typeof FormItem>>()
    const ends: ((error?: string) => void)[] = []
    const rules = {
      asyncValidator: (_: unknown, __: unknown, end: (error?: string) => void) => {
        ends.push(end)
      },
    }
    await show(() => <FormItem ref={item} prop="name" rules={rules} />)
    const older = item.value!.validate()
    const newer = item.value!.validate()
    await vi.waitFor(() => expect(ends).toHaveLength(2))
    ends[1]!()
    expect(await newer).toBe('')
    ends[0]!('taken')
    expect(await older).toBe('taken')
    expect([item.value!.innerValidateStatus, item.value!.validateMessage]).toEqual(['success', ''])
  })

  it('asks a control that checks itself, and goes on watching it when another one leaves', async () => {
    const withInner = ref(true)
    const disabled = ref(false)
    const item = ref<InstanceType<typeof FormItem>>()
    const Picker = defineComponent({
      extends: Field,
      name: 'Picker',
      data: () => ({ validateByField: { event: 'text-changed' } }),
      methods: {
        validate() {
          throw new AsyncValidatorError([{ message: 'no date' }])
        },
      },
      render: () => withInner.value && <Field modelValue="inner" />,
    })
    await show(() => (
      <FormItem ref={item}>
        {{ default: () => <Picker modelValue="outer" disabled={disabled.value} /> }}
      </FormItem>
    ))
    withInner.value = false
    await nextTick()
    expect(item.value!.fieldValue).toBe('outer')
    expect(await item.value!.validate()).toBe('no date')
    disabled.value = true
    await nextTick()
    expect(await item.value!.validate()).toBe('')
  })
})

describe('a form', () => {
  it('reports all failing items and opens the message of the first', async () => {
    const form = ref<InstanceType<typeof Form>>()
    const validated = vi.fn()
    await show(() => (
      <Form
        ref={form}
        rules={{ a: { required: true }, b: { required: true, message: 'b!' } }}
        onValidated={validated}
      >
        {{
          default: () =>
            ['a', 'c', 'b'].map(name => (
              <FormItem key={name} prop={name} label={name}>
                {{ default: () => <Field /> }}
              </FormItem>
            )),
        }}
      </Form>
    ))
    expect(await form.value!.validate()).toBe(false)
    const [{ valid, errResults }] = validated.mock.lastCall!
    expect(valid).toBe(false)
    expect(errResults.map((result: { error: string }) => result.error)).toEqual([
      'This field is required.',
      '',
      'b!',
    ])
    await vi.advanceTimersByTimeAsync(1000)
    expect(document.querySelector('.v-tooltip-directive')?.textContent).toBe(
      'This field is required.',
    )
  })

  it('knows whether anything changed, and puts it back', async () => {
    const form = ref<InstanceType<typeof Form>>()
    const value = ref('old')
    await show(() => (
      <Form ref={form} direction="vertical">
        {{
          default: () => (
            <FormItem prop="name">
              {{
                default: () => (
                  <Field
                    modelValue={value.value}
                    {...{ 'onUpdate:modelValue': (text: string) => (value.value = text) }}
                  />
                ),
              }}
            </FormItem>
          ),
        }}
      </Form>
    ))
    value.value = 'new'
    await nextTick()
    expect(form.value!.isDirty()).toBe(true)
    form.value!.resetFields()
    await nextTick()
    expect([value.value, form.value!.isDirty()]).toEqual(['old', false])
    await expect(form.value!.validateField('other')).rejects.toThrow(
      'must call validateField with valid prop string!',
    )
  })

  it('moves the focus from field to field, past the buttons inside them', async () => {
    const form = ref<InstanceType<typeof Form>>()
    const fields = () => [
      <input id="first" />,
      <span class="suffix-wrapper">
        <button type="button">Clear</button>
      </span>,
      <input id="second" />,
    ]
    await show(() => <Form ref={form}>{{ default: fields }}</Form>)
    const visited: (string | undefined)[] = []
    for (const move of ['focusNextField', 'focusNextField', 'focusPrevField'] as const) {
      form.value![move]()
      visited.push(document.activeElement?.id)
    }
    expect(visited).toEqual(['first', 'second', 'first'])
    document.querySelector<HTMLElement>('.suffix-wrapper button')!.focus()
    form.value!.focusNextField()
    expect(document.activeElement?.id).toBe('second')
  })
})
