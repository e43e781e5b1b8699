import javascript from '@eslint/js'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import globals from 'globals'
import typescript from 'typescript-eslint'
import { importRules } from './scripts/importRules.js'
import { typedParser } from './scripts/typedParser.js'

export default defineConfig(
  { ignores: ['dist/', '.cache/', 'public/'] },
  javascript.configs.recommended,
  typescript.configs.recommended,
  vue.configs['flat/recommended'],
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    plugins: { house: { rules: { imports: importRules } } },
    rules: {
      'house/imports': 'error',
      'no-undef': 'off', // TypeScript already checks this.
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  {
    files: ['**/*.ts'],
    languageOptions: { parser: typedParser },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typedParser } },
    rules: {
      // Prettier takes care of the layout.
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/first-attribute-linebreak': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/attributes-order': 'off',
      // Pages are named after their route. An optional prop without a default is undefined, as its type says.
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
    },
  },
  {
    files: ['**/*.{ts,vue}'],
    languageOptions: { parserOptions: { project: true } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      // Hooks accept async functions, such as `onPageReturn(list.renew)`.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
    },
  },
  {
    files: ['src/api/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'Property[key.name="url"] > TemplateLiteral[expressions.length>0]',
          message: 'Write path`…`, which keeps each value in its own segment.',
        },
      ],
    },
  },
  { files: ['**/*.test.ts'], rules: { 'vue/one-component-per-file': 'off' } },
  {
    // This component sanitises its markup.
    files: ['src/components/media/ServerHtml.vue'],
    rules: { 'vue/no-v-html': 'off' },
  },
)
