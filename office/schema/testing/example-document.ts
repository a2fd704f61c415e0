import type { NodeJson } from '#office/model/nodes/node-json.ts'

/** A small document with one of most things. */
export const exampleDocument: NodeJson = {
  type: 'doc',
  attrs: {
    schema: 13,
    type: 'document',
    page_setup: {
      left: 2.54,
      top: 2.54,
      right: 2.54,
      bottom: 2.54,
      orientation: 'portrait',
      page_type: 'a4',
    },
  },
  content: [
    { type: 'settings' },
    {
      type: 'style_editor',
      content: [
        {
          type: 'style_paragraph',
          attrs: {
            lineHeight: 1.15,
            paddingBottom: 8,
            textMarks: [
              { _: 'font_size', value: 11 },
              { _: 'font_family', value: 'Calibri', eastAsia: 'SimSun', complexScript: 'Arial' },
            ],
          },
        },
        {
          type: 'style_paragraph',
          attrs: {
            headingId: '_heading0',
            headingLevel: 0,
            lineHeight: 1.15,
            paddingTop: 16,
            paddingBottom: 0,
            textMarks: [
              { _: 'font_size', value: 16 },
              { _: 'font_family', value: 'Calibri', eastAsia: 'SimSun', complexScript: 'Arial' },
            ],
          },
        },
        { type: 'style_paragraph', attrs: { headingId: '_heading1', headingLevel: 1 } },
        { type: 'style_paragraph', attrs: { headingId: '_heading2', headingLevel: 2 } },
        { type: 'style_paragraph', attrs: { headingId: '_heading3', headingLevel: 3 } },
        { type: 'style_paragraph', attrs: { headingId: '_heading4', headingLevel: 4 } },
        { type: 'style_paragraph', attrs: { headingId: '_heading5', headingLevel: 5 } },
      ],
    },
    { type: 'invisible' },
    {
      type: 'edit_area',
      attrs: { listMap: { n1: { type: 'ol', configs: [{ format: 'decimal', text: '%1.' }] } } },
      content: [
        {
          type: 'paragraph',
          attrs: { headingId: '_Toc1', headingLevel: 0 },
          content: [{ type: 'text', text: 'Report' }],
        },
        {
          type: 'paragraph',
          attrs: { listId: 'n1', listLevel: 0 },
          content: [
            { type: 'text', text: 'See ' },
            {
              type: 'text',
              marks: [
                { _: 'link', href: '#_Toc1' },
                { _: 'color', value: '#0563c1' },
                { _: 'underline' },
              ],
              text: 'above',
            },
            { type: 'tab' },
            { type: 'text', marks: [{ _: 'strong' }], text: 'bold' },
          ],
        },
        {
          type: 'table',
          attrs: { colgroup: [{ width: 200 }, { width: 100 }] },
          content: [
            {
              type: 'table_row',
              attrs: { height: 24 },
              content: [
                {
                  type: 'table_cell',
                  attrs: { colspan: 2, backgroundColor: '#d9e2f3' },
                  content: [{ type: 'paragraph', content: [{ type: 'text', text: 'Merged' }] }],
                },
                { type: 'table_cell', content: [{ type: 'paragraph' }] },
              ],
            },
            {
              type: 'table_row',
              content: [
                { type: 'table_cell', content: [{ type: 'paragraph' }] },
                {
                  type: 'table_cell',
                  content: [
                    {
                      type: 'paragraph',
                      content: [
                        {
                          type: 'picture',
                          attrs: {
                            config: {
                              file_id: 'image1.png',
                              width: 64,
                              height: 48,
                              paddingLeft: 0,
                              paddingTop: 0,
                              paddingRight: 0,
                            },
                          },
                        },
                      ],
                    },
                  ],
                },
              ],
            },
          ],
        },
        { type: 'page_break' },
        { type: 'paragraph' },
      ],
    },
    {
      type: 'page_decorate',
      attrs: { 'place-show': true, 'num-show': true, 'num-pos': 'br' },
      content: [
        { type: 'header', attrs: { type: 'cover' }, content: [{ type: 'paragraph' }] },
        { type: 'header', attrs: { type: 'even' }, content: [{ type: 'paragraph' }] },
        {
          type: 'header',
          attrs: { type: 'normal' },
          content: [{ type: 'paragraph', content: [{ type: 'text', text: 'Draft' }] }],
        },
        { type: 'footer', attrs: { type: 'cover' }, content: [{ type: 'paragraph' }] },
        { type: 'footer', attrs: { type: 'even' }, content: [{ type: 'paragraph' }] },
        { type: 'footer', attrs: { type: 'normal' }, content: [{ type: 'paragraph' }] },
        {
          type: 'page_num',
          content: [{ type: 'page_num_block', content: [{ type: 'page_num_text' }] }],
        },
      ],
    },
  ],
}
