import { viewerModule } from './viewer-module.mjs'

/** Of `pdf-library-changes.mjs`, what draws fields and notes, and gives their texts. */
export const formChanges = [
  {
    why: 'Forms that programs fill have the values, but often no drawings of them.',
    where: 'the widgets: texts, choices, ticks and buttons, and who draws them anew',
    shownBy: 'om/pdf/pages/undrawn-fields.test.ts',
    edits: [
      [/^/, `import { isUndrawn } from ${viewerModule('undrawn-fields.ts')};\n`],
      [
        'acroForm.get("NeedAppearances") === true,',
        '(acroForm.get("NeedAppearances") === true || isUndrawn(dict)),',
      ],
      [
        'if (!(customAppearance instanceof Dict)) {',
        `$&
      this.drawState(params, "check", this._decodeFormValue(params.dict.get("AS")) ?? this.data.fieldValue);`,
      ],
      [
        /const appearanceStates = params\.dict\.get\("AP"\);\s*if \(!\(appearanceStates instanceof Dict\)\) \{/,
        `$&
      this.drawState(params, "disc", this._decodeFormValue(params.dict.get("AS")));`,
      ],
      [
        '_getDefaultCheckedAppearance(params, type) {',
        `drawState(params, type, state) {
    if (!state || state === "Off") return;
    Object.assign(this.data, { fieldValue: state, exportValue: state, buttonValue: state });
    this._getDefaultCheckedAppearance(params, type);
    this._fallbackFontDict = this.fallbackFontDict;
  }
  $&`,
      ],
      ['if (this.data.password) {', 'if (this.data.password && !this._needAppearances) {'],
      [
        /value = this\.data\.fieldValue;(\s*if \(!value\) \{)/,
        'value = this.data.fieldValue;\n      if (this.data.password) value = value?.replace(/./gs, "*");$1',
      ],
      [
        'const buf = ["/Tx BMC q", ',
        '$&this.getBorderAndBackgroundAppearances(annotationStorage), ',
      ],
    ],
  },
  {
    why: 'Where each sign has a box of its own, it stands in the middle.',
    where: 'what draws a text field with `comb`',
    shownBy: 'the field of a form with a box for each sign, which has no drawing of its own',
    edits: [
      [
        'const renderedComb = buf.join(',
        `hPadding = (combWidth - (this._getTextWidth(text, font) * fontSize) / text.length) / 2;
    $&`,
      ],
    ],
  },
  {
    why: 'What people wrote in a form is text, too. No more fields are read than the page lays out (`mostAnnotations` in om/pdf/pages/page-layers.ts).',
    where: '`extractTextContent` of a page, and the base class of widgets',
    shownBy: 'om/pdf/pages/undrawn-fields.test.ts',
    edits: [
      [/^/, `import { joinLetters } from ${viewerModule('boxed-letters.ts')};\n`],
      [
        '_getMKDict(rotation) {',
        `async drawnText(evaluator, task) {
    if (!this._hasText || !this.viewable || !this.data.fieldValue?.length) return null;
    const { rect } = this.data;
    const content = await this._getAppearance(evaluator, task, RenderingIntentFlag.DISPLAY, null);
    if (content !== null) {
      const transform = getTransformMatrix(rect, [0, 0, this.width, this.height], IDENTITY_MATRIX);
      return { stream: new StringStream(content), resources: this._fieldResources.mergedResources, transform };
    }
    if (!this.appearance) return null;
    const resources = await this.loadResources(RESOURCES_KEYS_TEXT_CONTENT, this.appearance);
    const { dict, pos } = this.appearance;
    let stream = this.appearance;
    if (!stream.isAsync) {
      // The page may be drawing it.
      stream.reset();
      stream = new Stream(stream.getBytes().slice(), 0, undefined, dict);
      this.appearance.pos = pos;
    }
    const matrix = lookupMatrix(dict.getArray("Matrix"), IDENTITY_MATRIX);
    const bounds = lookupRect(dict.getArray("BBox"), [0, 0, 1, 1]);
    return { stream, resources, transform: Util.transform(getTransformMatrix(rect, bounds, matrix), matrix) };
  }
  $&`,
      ],
      [
        /return (partialEvaluator\.getTextContent\(\{\s*stream: contentStream,[^}]*\}\);)/,
        `await $1
    if (intersector) return;
    for (const annotation of (await this._parsedAnnotations).slice(0, 4000)) {
      try {
        const text = await annotation.drawnText?.(partialEvaluator, task);
        if (!text) continue;
        const stateManager = new StateManager(new TextState());
        stateManager.state.ctm = text.transform;
        const lineEnd = { str: "", dir: "ltr", width: 0, height: 0, transform: text.transform, fontName: "", hasEOL: true };
        sink.enqueue({ items: [lineEnd], styles: { "": { fontFamily: "sans-serif" } }, lang: null }, 1);
        const { comb, fieldValue, rect } = annotation.data;
        await partialEvaluator.getTextContent({
          ...text, stateManager, task, disableNormalization, viewBox: rect,
          sink: comb && !fieldValue.includes(" ") ? joinLetters(sink) : sink
        });
      } catch (error) {
        task.ensureNotTerminated();
        warn(\`A field has no text: \${error}\`);
      }
    }`,
      ],
    ],
  },
  {
    why: 'Notes may lack drawings, too: shapes, arrows, stamps and text boxes.',
    where: 'the annotation of each kind, where it makes an appearance of its own',
    shownBy: 'om/pdf/pages/undrawn-notes.test.ts',
    edits: [
      [
        /^/,
        `import { drawLineEnds } from ${viewerModule('line-ends.ts')};
import { drawStamp, frameText, noteSign } from ${viewerModule('undrawn-notes.ts')};\n`,
      ],
      [
        /if \(this\.borderStyle\.width === 0 && !fillColor\) \{/g,
        `if (!dict.has("BS") && !dict.has("Border")) this.borderStyle.setWidth(1);
      $&`,
      ],
      [
        'buffer.push(operator);',
        `if (this instanceof PolygonAnnotation) buffer.push("h");
          $&
          buffer.push(drawLineEnds(vertices, this.lineEndings, borderWidth, Boolean(fillColor)));`,
      ],
      [
        /`\$\{lineCoordinates\[2\]\} \$\{lineCoordinates\[3\]\} l`, "S"/,
        '$&, drawLineEnds(lineCoordinates, this.lineEndings, borderWidth, Boolean(fillColor))',
      ],
      [
        /(this\.data\.noHTML = false;)(\s*\}\s*mustBeViewedWhenEditing\(isEditing, modifiedIds = null\) \{\s*if \(isEditing\) \{\s*if \(!this\.data\.isEditable\))/,
        `$1
    if (this.appearance || !this._isOffscreenCanvasSupported) return;
    const size = { width: this.width, height: this.height };
    this.appearance = drawStamp(params.dict.get("Name")?.name, size, this.color, {
      font: new FakeUnicodeFont(params.xref, "sans-serif"),
      createStream: content => new StringStream(content),
      writeColor: color => getPdfColor(color, false)
    });
    this._streams.push(this.appearance);$2`,
      ],
      [
        /this\.appearance = (fakeUnicodeFont\.createAppearance\(.*, fontColor, strokeAlpha\));/,
        `this.appearance = frameText($1, {
          margins: params.dict.getArray("RD"),
          ground: params.dict.has("C") && this.color && getPdfColor(this.color, true),
          ink: getPdfColor(fontColor, false),
          lineWidth: ["BS", "Border"].some(name => params.dict.has(name)) ? this.borderStyle.width : 1,
          isSheer: strokeAlpha >= 0 && strokeAlpha < 1,
          createStream: content => new StringStream(content)
        });`,
      ],
      ['dict.has("Name") ? dict.get("Name").name : "Note"', 'noteSign(dict.get("Name")?.name)'],
    ],
  },
]
