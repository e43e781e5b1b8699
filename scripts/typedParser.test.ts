// @vitest-environment node
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { ESLint } from 'eslint'
import { afterAll, expect, test, vi } from 'vitest'
import { root } from './areas'

/** A project with a single file: the parser adds the files that it is asked to parse. */
const folder = mkdtempSync(path.join(tmpdir(), 'lint-'))
const project = path.join(folder, 'tsconfig.json')
const files = [path.join(root, 'src/core/timing.ts')]
writeFileSync(project, JSON.stringify({ extends: path.join(root, 'tsconfig.json'), files, include: [] }))
vi.stubEnv('ORVANE_LINT_PROJECT', project)
afterAll(() => rmSync(folder, { recursive: true }))

const slips = `import { pause } from '@/core/timing'
async function act() {
  pause(1)
  if (pause(1)) await pause(1)
}
void act()
`
const setup = `<script setup lang="ts">\n${slips}</script>\n<template><p /></template>\n`

test.each([
  ['kit/x.ts', slips],
  ['kit/x.vue', setup],
  ['kit/generic.vue', setup.replace('lang="ts"', 'lang="ts" generic="Row extends object"')],
  ['kit/twoScripts.vue', `<script lang="ts">\nexport type Way = 'up' | 'down'\n</script>\n${setup}`],
])('finds a missing await in the unsaved text of %s', async (file, text) => {
  const [result] = await new ESLint({ cwd: root }).lintText(text, { filePath: path.join(root, 'src', file) })
  const found = result!.messages.filter(({ ruleId }) => ruleId?.includes('promises'))
  const first = text.split('\n').findIndex((line) => line === '  pause(1)') + 1
  expect(found.map(({ ruleId, line }) => [ruleId, line])).toEqual([
    ['@typescript-eslint/no-floating-promises', first],
    ['@typescript-eslint/no-misused-promises', first + 1],
  ])
})
