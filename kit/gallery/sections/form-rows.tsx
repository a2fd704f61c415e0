/*
 * Shows forms with several fields in a row, rows that can be added, a text area that grows, a
 * 24-column grid and boxes with markup. The fields are controlled: a value goes down from the
 * component's data, and a change comes back through a handler that replaces the data. The bound
 * helper makes such a pair for text inputs. Addresses are treated as read-only, so an edit makes a
 * new list instead of changing the old one.
 */
import { defineComponent } from 'vue'
import {
  vCol as Col,
  vForm as Form,
  vFormItem as FormItem,
  vFormMultipleItem as FormMultipleItem,
  vGrid as Grid,
  vHighlightBox as HighlightBox,
  vIncrementalFormMultipleItem as IncrementalFormMultipleItem,
  vInput as Input,
  vRichText as RichText,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

interface Address {
  street: string
}

/**
 * Twelve lines are more than the text area's limit of five rows, so it must scroll from the start.
 */
const poem = Array.from({ length: 12 }, (_, i) => `Line ${i + 1}`).join('\n')

/**
 * Gives the pair of props that v-model would, ready to be spread on an input. The value is turned
 * into text before change sees it.
 */
function bound(modelValue: string, change: (text: string) => void) {
  return { modelValue, 'onUpdate:modelValue': (value: unknown) => change(String(value)) }
}

export const FormRowsSection = defineComponent({
  name: 'FormRowsSection',
  data: () => ({
    note: poem,
    addresses: [{ street: 'Harbour Street 1' }, { street: 'Hill Road 22' }] as readonly Address[],
    clicked: 'nothing yet',
  }),
  methods: {
    // Without flex the label is plain 'Hours' and the component's own default layout applies.
    renderHours(flex?: 'row' | 'grid') {
      const times = ['8:00', '17:30'].map(time => (
        <FormItem key={time} wrapperFlex={12}>
          {{ default: () => <Input modelValue={time} /> }}
        </FormItem>
      ))
      return (
        <FormMultipleItem label={flex ? `Hours in a ${flex}` : 'Hours'} flex={flex}>
          {{ default: () => times }}
        </FormMultipleItem>
      )
    },
    renderAddresses() {
      const row = ({ item }: { item: Address }) => {
        const street = bound(item.street, street => {
          // Finds the row by identity, not by its text, so two addresses with the same street stay
          // apart. The edited row becomes a new object and the others are kept.
          this.addresses = this.addresses.map(old => (old === item ? { street } : old))
        })
        return <FormItem controlFlex="220px">{{ default: () => <Input {...street} /> }}</FormItem>
      }
      // The component asks for changes through its events, and the handlers below carry them out.
      // The limits keep the list between one and four rows.
      return (
        <IncrementalFormMultipleItem
          label="Addresses"
          items={this.addresses}
          minItemsLength={1}
          maxItemsLength={4}
          onUpdate:items={(items: readonly Address[]) => {
            this.addresses = items
          }}
          onAddItem={() => {
            // A new row starts with an empty street at the end of the list.
            this.addresses = [...this.addresses, { street: '' }]
          }}
        >
          {{ default: row }}
        </IncrementalFormMultipleItem>
      )
    },
    renderForm() {
      const note = bound(this.note, text => {
        this.note = text
      })
      return [
        this.renderHours(),
        this.renderHours('row'),
        this.renderHours('grid'),
        this.renderAddresses(),
        <FormItem label="Up to five lines">
          {{ default: () => <Input {...note} type="textarea" autosize={{ maxRows: 5 }} /> }}
        </FormItem>,
      ]
    },
  },
  render() {
    // The widths fill two rows of 24: 6 + 12 + 6, then 16 + 8. As 6 comes twice, the index has to
    // be the key.
    const cells = [6, 12, 6, 16, 8].map((flex, i) => (
      <Col key={i} flex={flex}>
        {{ default: () => <div class="grid-cell">{flex}</div> }}
      </Col>
    ))
    return [
      specimen(
        'Several fields in a row, and rows that can be added',
        <Form class="gallery-form">{{ default: this.renderForm }}</Form>,
      ),
      specimen(
        'A grid of 24 columns',
        <Grid gap={['8px', '8px']}>{{ default: () => cells }}</Grid>,
      ),
      specimen('Boxes with a little markup', [
        ...['blue', 'grey'].map(color => (
          <HighlightBox key={color} color={color}>
            {{
              // The link-id in the markup comes back as the id in the click handler, so the link
              // in the blue box makes the output read 'Clicked: blue'.
              default: () => (
                <RichText
                  text={`A <b>${color}</b> box with a <a link-id="${color}" href="#">link</a>`}
                  allowAttrs={['href']}
                  onClick-link={(id?: string) => {
                    // A link without an id clears the output.
                    this.clicked = id ?? ''
                  }}
                />
              ),
            }}
          </HighlightBox>
        )),
        <output>Clicked: {this.clicked}</output>,
      ]),
    ]
  },
})
