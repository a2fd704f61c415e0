/**
 * The usual prefix by namespace. Files may choose others, and the standard's strict form has
 * addresses of its own. "s" is the spreadsheet's main namespace, "x" that of its notes in VML.
 */
export const usualPrefixes: ReadonlyMap<string, string> = new Map([
  // The package's own parts are written without prefixes.
  ['http://schemas.openxmlformats.org/package/2006/content-types', ''],
  ['http://schemas.openxmlformats.org/package/2006/relationships', ''],
  ['http://schemas.openxmlformats.org/package/2006/metadata/core-properties', 'cp'],
  ['http://purl.org/dc/elements/1.1/', 'dc'],
  ['http://purl.org/dc/terms/', 'dcterms'],
  ['http://schemas.openxmlformats.org/markup-compatibility/2006', 'mc'],
  ['http://schemas.microsoft.com/office/2006/encryption', ''],
  ['http://schemas.microsoft.com/office/2006/keyEncryptor/password', 'password'],
  ['http://www.w3.org/XML/1998/namespace', 'xml'],

  ...bothForms('w', 'wordprocessingml', 'main'),
  ...bothForms('s', 'spreadsheetml', 'main'),
  ...bothForms('p', 'presentationml', 'main'),
  ...bothForms('r', 'officeDocument', 'relationships'),
  ...bothForms('m', 'officeDocument', 'math'),
  ...bothForms('a', 'drawingml', 'main'),
  ...bothForms('pic', 'drawingml', 'picture'),
  ...bothForms('c', 'drawingml', 'chart'),
  ...bothForms('cdr', 'drawingml', 'chartDrawing'),
  ...bothForms('dgm', 'drawingml', 'diagram'),
  ...bothForms('lc', 'drawingml', 'lockedCanvas'),
  ...bothForms('wp', 'drawingml', 'wordprocessingDrawing'),
  ...bothForms('xdr', 'drawingml', 'spreadsheetDrawing'),

  // A Word file in a single XML text: its package, or the form from before there were any.
  ['http://schemas.microsoft.com/office/2006/xmlPackage', 'pkg'],
  ['http://schemas.microsoft.com/office/word/2003/wordml', 'w'],
  ['http://schemas.microsoft.com/office/word/2003/auxHint', 'wx'],
  ['http://schemas.microsoft.com/aml/2001/core', 'aml'],

  ['http://www.w3.org/2003/InkML', 'inkml'],
  ['urn:schemas-microsoft-com:vml', 'v'],
  ['urn:schemas-microsoft-com:office:office', 'o'],
  ['urn:schemas-microsoft-com:office:word', 'w10'],
  ['urn:schemas-microsoft-com:office:excel', 'x'],
  ['urn:schemas-microsoft-com:office:spreadsheet', 'ss'],
  ['urn:schemas-microsoft-com:office:powerpoint', 'pvml'],

  ...openDocument({
    office: 'office',
    text: 'text',
    table: 'table',
    style: 'style',
    config: 'config',
    meta: 'meta',
    draw: 'drawing',
    dr3d: 'dr3d',
    number: 'datastyle',
    presentation: 'presentation',
    chart: 'chart',
    manifest: 'manifest',
    fo: 'xsl-fo-compatible',
    svg: 'svg-compatible',
  }),
  // The first programs to write such files wrote these two by their drafts.
  ['http://www.w3.org/1999/XSL/Format', 'fo'],
  ['http://www.w3.org/2000/svg', 'svg'],
  ['http://www.w3.org/1999/xlink', 'xlink'],
  ['http://www.w3.org/1998/Math/MathML', 'math'],
  ['urn:org:documentfoundation:names:experimental:office:xmlns:loext:1.0', 'loext'],
  ['urn:org:documentfoundation:names:experimental:calc:xmlns:calcext:1.0', 'calcext'],
  ['urn:openoffice:names:experimental:ooo-ms-interop:xmlns:field:1.0', 'field'],
  ['http://openoffice.org/2010/draw', 'drawooo'],
  ['http://openoffice.org/2010/chart', 'chartooo'],

  ...extensions({
    w14: 'word/2010/wordml',
    w15: 'word/2012/wordml',
    w16: 'word/2018/wordml',
    w16cex: 'word/2018/wordml/cex',
    w16cid: 'word/2016/wordml/cid',
    w16se: 'word/2015/wordml/symex',
    wne: 'word/2006/wordml',
    wp14: 'word/2010/wordprocessingDrawing',
    wpc: 'word/2010/wordprocessingCanvas',
    wpg: 'word/2010/wordprocessingGroup',
    wpi: 'word/2010/wordprocessingInk',
    wps: 'word/2010/wordprocessingShape',
    a14: 'drawing/2010/main',
    a16: 'drawing/2014/main',
    ahyp: 'drawing/2018/hyperlinkcolor',
    asvg: 'drawing/2016/SVG/main',
    c14: 'drawing/2007/8/2/chart',
    c15: 'drawing/2012/chart',
    c16: 'drawing/2014/chart',
    cx: 'drawing/2014/chartex',
    dsp: 'drawing/2008/diagram',
    p14: 'powerpoint/2010/main',
    p15: 'powerpoint/2012/main',
    x14: 'spreadsheetml/2009/9/main',
    x14ac: 'spreadsheetml/2009/9/ac',
    x15: 'spreadsheetml/2010/11/main',
    xm: 'excel/2006/main',
  }),
])

type Entry = [address: string, prefix: string]

function bothForms(prefix: string, area: string, name: string): Entry[] {
  return [
    [`http://schemas.openxmlformats.org/${area}/2006/${name}`, prefix],
    [`http://purl.oclc.org/ooxml/${area}/${name}`, prefix],
  ]
}

function openDocument(namesByPrefix: Record<string, string>): Entry[] {
  return Object.entries(namesByPrefix).map(([prefix, name]) => [
    `urn:oasis:names:tc:opendocument:xmlns:${name}:1.0`,
    prefix,
  ])
}

function extensions(pathsByPrefix: Record<string, string>): Entry[] {
  return Object.entries(pathsByPrefix).map(([prefix, path]) => [
    `http://schemas.microsoft.com/office/${path}`,
    prefix,
  ])
}
