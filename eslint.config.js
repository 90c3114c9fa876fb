import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'
import importCircles from './scripts/lint/import-circles.js'
import importDirections from './scripts/lint/import-directions.js'

/** Functions that came to browsers after Chromium 92 or Safari 16, and are easily written by habit. */
const newer = [
  ...['toReversed', 'toSorted', 'toSpliced', 'groupBy', 'hasOwn', 'fromAsync', 'withResolvers'],
  ...['canParse', 'throwIfAborted', 'checkVisibility', 'togglePopover', 'showPopover'],
  ...['isSubsetOf', 'symmetricDifference', 'isWellFormed', 'toWellFormed', 'startViewTransition'],
]

export default defineConfig(
  globalIgnores(['dist/', 'test-results/', 'android/', 'ios/']),
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  prettier,
  {
    files: ['**/*.{js,ts,vue}'],
    plugins: {
      house: { rules: { 'import-circles': importCircles, 'import-directions': importDirections } },
    },
    rules: {
      'house/import-circles': 'error',
      'house/import-directions': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      // Playwright reads from this pattern what a fixture needs, "nothing" included.
      'no-empty-pattern': ['error', { allowObjectPatternsAsParameters: true }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      // The compiler knows the globals of browser and Node better than a list does.
      'no-undef': 'off',
    },
  },
  {
    files: ['**/*.{ts,vue}'],
    // The compiler reports these itself.
    rules: { '@typescript-eslint/no-unused-vars': 'off' },
  },
  {
    files: ['src/{components,features,pages*}/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          name: '@/platform/screen',
          importNames: ['open', 'replace', 'relaunch', 'switchTab', 'back', 'goTo'],
          message: 'A page moves through itself, and not after it has gone: usePage().',
        },
      ],
    },
  },
  {
    files: ['src/**'],
    rules: {
      'no-restricted-globals': ['error', 'structuredClone'],
      'no-restricted-syntax': [
        'error',
        {
          selector: `MemberExpression[property.name=/^(${newer.join('|')})$/]`,
          message: 'The oldest phones that the app is for lack this (capacitor.config.ts).',
        },
        {
          selector: 'Literal[regex.pattern=/[(][?]<[=!]/]',
          message: 'iOS before 16.4 reads no file with a pattern that looks behind.',
        },
      ],
    },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      // Page files are named as their routes, which the school's service fixes.
      'vue/multi-word-component-names': 'off',
      // Properties are typed; "not given" is a value of its own.
      'vue/require-default-prop': 'off',
    },
  },
)
