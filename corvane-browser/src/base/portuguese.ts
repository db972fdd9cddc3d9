/** The browser's texts in Portuguese. Texts that are missing here are shown in English. */
export const portuguese = {
  header: {
    input: { placeholder: 'Informe uma URL' },
    menu: {
      newTab: 'Nova aba',
      history: 'Histórico',
      bookmark: 'Favoritos',
      changeAccount: 'Alterar conta',
      debugMode: ['Ativar modo debug', 'Desativar modo debug'],
      clear: 'Limpar tudo (Cache/Assets)',
      awake: 'Manter ativo',
    },
    suggestions: { clipboardLink: 'Link copiado' },
  },
  scene: { placeholder: 'Explore o mundo cripto' },
  wallet: { sideMenu: { title: 'Alterar conta' } },
  history: {
    title: 'Histórico',
    clearHistory: 'Tem certeza de que deseja limpar o histórico?',
    cancel: 'Cancelar',
    yes: 'Sim',
    noHistory: 'Você ainda não tem nenhum histórico.',
  },
  bookmark: { title: 'Favoritos', noFavorites: 'Você ainda não tem nenhum favorito.' },
  noItems: 'Não há itens!',
  browser: {
    title: 'Browser',
    requestError: 'Este site não pode ser acessado.',
    connectionError: 'Recusou-se a conectar.',
    httpTry: 'Tente acessar como HTTP',
    invalidUrl: 'URL inválida',
    defaultError: 'Este site não pode ser acessado. :(',
    copyLink: 'Link copiado para a área de transferência!',
    highRiskModal: {
      title: 'Alerta de alto risco!',
      subtitle: 'Detectamos que você está acessando um dapp de alto risco.',
      description:
        'Com base em dados de nossa comunidade, este dapp coloca seus investimentos em grande risco. O acesso a este dapp não é recomendado.',
      takeMeOut: 'Me tire daqui',
      continue: 'Eu entendo e quero continuar',
    },
    blockedModal: {
      title: 'Alerta de scam',
      subtitle: 'Este site foi identificado como um scam ou está usando nossa marca de maneira não autorizada.',
      description:
        'Lembre-se de nunca compartilhar sua Seed ou sua Chave Privada com ninguém. Nunca pediremos sua chave, seja por meio de sites ou de suporte.',
    },
  },
  categoriesTranslate: {
    favorite: 'Favorito',
    favorites: 'Favoritos',
    card_history: 'Histórico',
    card_favorites: 'Favoritos',
    card_buy_crypto: 'Compre crypto',
    card_earn: 'Ganhe',
    card_news: 'Notícias',
    exchanges_description: 'Principais sites de exchanges hoje',
    card_travel: 'Viagem',
    card_discovery: 'Descubra',
  },
} as const;
