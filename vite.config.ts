import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { attributeNames } from './scripts/build/attributeNames.ts'
import { alias, OLDEST_BROWSERS } from './scripts/build/bundleScript.ts'
import { catalogue } from './scripts/build/catalogue.ts'
import { englishTexts } from './scripts/build/englishTexts.ts'
import { generatedFiles } from './scripts/build/generatedFiles.ts'
import { pdfFonts } from './scripts/build/pdfFonts.ts'
import { serviceWorker } from './scripts/build/serviceWorker.ts'
import { withoutEval } from './scripts/build/withoutEval.ts'

export default defineConfig({
  // Relative, so that one build runs from a file address, a sub-folder and a unit's root.
  base: './',
  plugins: [
    // Hot reload needs a window, and the files with "Pdf" in their name are drawn in a worker.
    react({ exclude: [/\/node_modules\//, /Pdf\w*\.tsx$/] }),
    attributeNames(),
    englishTexts(),
    generatedFiles(),
    catalogue(),
    pdfFonts(),
    serviceWorker(),
    withoutEval(),
  ],
  resolve: { alias },
  // Only a worker imports it. Found at the first PDF, it would reload the page and end the login.
  optimizeDeps: { include: ['@react-pdf/renderer'] },
  build: {
    target: OLDEST_BROWSERS,
    rolldownOptions: {
      // Else every icon outline that any screen uses lands in the first load, with its package.
      optimization: { inlineConst: { mode: 'all' } },
      // A library's directive to the React compiler means nothing in the finished pages.
      onLog: (level, log, show) => void (log.code !== 'MODULE_LEVEL_DIRECTIVE' && show(level, log)),
      output: {
        codeSplitting: {
          groups: [
            // Apart, so that a browser keeps it from one release to the next.
            { name: 'react', test: /node_modules[\\/]react(-dom)?[\\/]/ },
            // What every start needs packs better, and comes sooner, as one file than as twenty.
            {
              name: 'start',
              tags: ['$initial'],
              test: (id) => !/(virtual:|src[\\/])catalogue/.test(id),
            },
            // Likewise the login page, with all that it imports.
            { name: 'LoginPage', test: /src[\\/]app[\\/]login[\\/]LoginPage\.tsx$/ },
          ],
        },
      },
    },
  },
})
