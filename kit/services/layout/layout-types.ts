/**
 * Layout types: a group, or a group and one of its members, such as "window.modal". The types are the
 * keys; `true` says nothing, but lets apps merge types of their own into these.
 */
export type LayoutTypes = { readonly [group: string]: { readonly [member: string]: true } }

export const VALID_LAYOUT_TYPE: LayoutTypes = {
  window: { modal: true, 'page-list-app': true, app: true, wizard: true, none: true },
  panel: { overview: true, content: true, none: true },
  tabs: { overview: true, content: true, none: true },
  tree: { basic: true, navigation: true, selector: true, none: true },
  'module-list': { panel: true, toolbar: true, none: true },
  card: { regular: true, compact: true, 'regular-has-header': true, 'compact-has-header': true },
  wizard: { basic: true, none: true },
  'alert-bar': {},
  'tab-body': {},
  'tab-fbar': {},
  'tab-tbar': {},
  content: {},
  'toolbar-content': {},
  'panel-body': {},
  'panel-fbar': {},
  form: {},
  'data-table': {},
  'wizard-step-container': {},
  fieldset: {},
  'fieldset-body': {},
  others: {},
  none: {},
}
