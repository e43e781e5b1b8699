import { Linter } from 'eslint'
import typescript from 'typescript-eslint'
import { expect, test } from 'vitest'
import { importRules } from './importRules.js'

const linter = new Linter()

/** The rule's message for one line of a file; undefined when the import is allowed. */
const refusal = (file: string, line: string) =>
  linter.verify(
    line,
    [
      {
        files: ['**/*.{ts,vue}'],
        languageOptions: { parser: typescript.parser as Linter.Parser },
        plugins: { house: { rules: { imports: importRules } } },
        rules: { 'house/imports': 'error' },
      },
    ],
    { filename: `${process.cwd()}/${file}` },
  )[0]?.message

test.each([
  ['src/pagesA/takeout/index.vue', `import { sum } from './parts/sum'`],
  ['src/pagesA/takeout/store/index.vue', `import DishCard from '../parts/DishCard.vue'`],
  ['src/pages/mine/index.vue', `import { x } from '@/pagesA/mine/parts/x'`],
  ['src/pagesA/takeout/parts/sum.ts', `import { request } from '@/core/request'`],
  ['src/api/order.ts', `import type { HttpReply } from '@/kit/http'`],
  ['src/core/store/index.ts', `import { storage } from '../../kit/storage'`],
  ['platform/orders.ts', `import type { Order } from '@/api/order'`],
  ['src/kit/nav.ts', `import { shallowRef } from 'vue'`],
  ['src/app/pageFiles.ts', `import('./pageTable')`],
  ['src/pages/mine/index.test.ts', `import { openPage } from '~test/page'`],
])('allows in %s: %s', (file, line) => expect(refusal(file, line)).toBeUndefined())

test.each([
  ['src/pagesA/takeout/index.vue', `import Store from './store/index.vue'`, 'no other page'],
  ['src/pages/mine/index.vue', `const load = () => import('@/pages/live/index.vue')`, 'no other page'],
  ['src/pagesA/takeout/index.vue', `import { x } from '../house/parts/x'`, '"takeout" and "house" share'],
  ['src/pagesA/takeout/index.vue', `import { findRoute } from '@/app/routes'`, 'below the shell'],
  ['src/kit/nav.ts', `import { appSettings } from '@/core/settings'`, 'knows nothing of Orvane'],
  ['src/kit/nav.ts', `import type { PageFile } from '../app/pageFiles'`, 'knows nothing of Orvane'],
  ['src/core/money.ts', `export { getOrder } from '@/api/order'`, 'The core stands below'],
  ['src/api/order.ts', `import { nav } from '@/kit/nav'`, 'wrap what it needs'],
  ['src/components/Card.vue', `import { x } from '@/pagesA/takeout/parts/x'`, 'knows no page'],
  ['platform/orders.ts', `import { isOk } from '@/core/request'`, 'only types'],
  ['src/main.ts', `import { createPlatform } from '~platform/index'`, 'runs without platform/'],
])('refuses in %s: %s', (file, line, reason) => expect(refusal(file, line)).toContain(reason))
