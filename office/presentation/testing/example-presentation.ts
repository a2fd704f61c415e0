import type { NodeJson } from '#office/model/nodes/node-json.ts'

/** A small presentation with one master, layout and slide. */
export const examplePresentation: NodeJson = {
  type: 'doc',
  attrs: {
    schema: 13,
    type: 'presentation',
    cx: 960,
    cy: 540,
  },
  content: [
    {
      type: 'settings',
    },
    {
      type: 'master_container',
      content: [
        {
          type: 'master',
          attrs: {
            id: 'm1',
          },
          content: [
            {
              type: 'master_background',
              attrs: {
                color: 'ffffff',
                opacity: 1,
              },
            },
            {
              type: 'master_content_container',
              content: [
                {
                  type: 'title_master_holder',
                  attrs: {
                    transform: {
                      left: 35,
                      top: 45,
                      width: 890,
                      height: 82,
                    },
                  },
                  content: [
                    {
                      type: 'title_master_holder_shape',
                      content: [
                        {
                          type: 'title_master_holder_text_block',
                          content: [
                            {
                              type: 'holder_paragraph',
                              attrs: {
                                textMarks: [
                                  {
                                    _: 'font_size',
                                    value: 40,
                                  },
                                  {
                                    _: 'strong',
                                  },
                                ],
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
            {
              type: 'layout_container',
              content: [
                {
                  type: 'layout',
                  attrs: {
                    id: 'l1',
                  },
                  content: [
                    {
                      type: 'layout_background',
                    },
                    {
                      type: 'layout_content_container',
                      content: [
                        {
                          type: 'shape_box',
                          attrs: {
                            transform: {
                              left: 0,
                              top: 0,
                              width: 960,
                              height: 24,
                            },
                          },
                          content: [
                            {
                              type: 'shape',
                              attrs: {
                                stroke: false,
                                fill_config: {
                                  fill: '#2f5597',
                                },
                              },
                              content: [
                                {
                                  type: 'shape_text_block',
                                  content: [
                                    {
                                      type: 'paragraph',
                                    },
                                  ],
                                },
                              ],
                            },
                          ],
                        },
                      ],
                    },
                  ],
                },
              ],
            },
          ],
        },
      ],
    },
    {
      type: 'slide_container',
      content: [
        {
          type: 'slide',
          attrs: {
            master_id: 'm1',
            layout_id: 'l1',
          },
          content: [
            {
              type: 'slide_background',
            },
            {
              type: 'slide_content_container',
              content: [
                {
                  type: 'title_slide_holder',
                  attrs: {
                    type_id: '0',
                  },
                  content: [
                    {
                      type: 'title_slide_holder_shape',
                      content: [
                        {
                          type: 'title_slide_holder_text_block',
                          content: [
                            {
                              type: 'paragraph',
                              content: [
                                {
                                  type: 'text',
                                  text: 'Hello',
                                },
                              ],
                            },
                          ],
                        },
                      ],
                    },
                  ],
                },
                {
                  type: 'text_box',
                  attrs: {
                    transform: {
                      left: 40,
                      top: 150,
                      width: 420,
                      height: 120,
                    },
                  },
                  content: [
                    {
                      type: 'text_shape',
                      content: [
                        {
                          type: 'text_block',
                          attrs: {
                            listMap: {
                              b: {
                                type: 'ul',
                                configs: [
                                  {
                                    format: 'bullet_-',
                                    align: 'left',
                                  },
                                ],
                              },
                            },
                          },
                          content: [
                            {
                              type: 'paragraph',
                              attrs: {
                                listId: 'b',
                                indentLeft: 6,
                                indentFirst: 6,
                              },
                              content: [
                                {
                                  type: 'text',
                                  marks: [
                                    {
                                      _: 'font_size',
                                      value: 18,
                                    },
                                  ],
                                  text: 'Point',
                                },
                              ],
                            },
                          ],
                        },
                      ],
                    },
                  ],
                },
                {
                  type: 'image_box',
                  attrs: {
                    transform: {
                      left: 500,
                      top: 150,
                      width: 300,
                      height: 200,
                    },
                  },
                  content: [
                    {
                      type: 'image',
                      attrs: {
                        file_id: 'image1.png',
                      },
                    },
                  ],
                },
              ],
            },
            {
              type: 'note',
              content: [
                {
                  type: 'paragraph',
                },
              ],
            },
          ],
        },
      ],
    },
  ],
}
