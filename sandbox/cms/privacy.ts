/** The privacy policy, by the language that it is written in. */
export const PRIVACY = {
  'en-us': `Pelora keeps your keys on your phone and nowhere else.

**What we store.** Your words and keys lie encrypted on this device, beside your accounts, contacts and settings. Your address book is also kept on our servers, encrypted with your own words, so that it comes back when you restore your wallet. We cannot read it.

**What we see.** To show balances and send transfers, the app asks public networks and our servers about your addresses. We don't connect them with your name, and we sell no data.

**What others see.** Transfers on a blockchain are public for ever. When you buy with a card, the payment partner asks for the data that the law demands of it.

**Your choices.** You can erase the wallet at any time in the settings. Keep your 12 words: without them nobody can bring your funds back.`,
  'pt-br': `A Pelora guarda suas chaves no seu celular e em nenhum outro lugar.

**O que guardamos.** Suas palavras e chaves ficam criptografadas neste aparelho, ao lado das suas contas, contatos e ajustes. Sua agenda de endereços também fica nos nossos servidores, criptografada com as suas próprias palavras, para voltar quando você restaurar a carteira. Não conseguimos lê-la.

**O que vemos.** Para mostrar saldos e enviar transferências, o app pergunta a redes públicas e aos nossos servidores sobre os seus endereços. Não os ligamos ao seu nome e não vendemos dados.

**O que os outros veem.** Transferências em uma blockchain são públicas para sempre. Quando você compra com cartão, o parceiro de pagamento pede os dados que a lei exige dele.

**Suas escolhas.** Você pode apagar a carteira a qualquer momento nos ajustes. Guarde suas 12 palavras: sem elas ninguém consegue recuperar seus fundos.`,
  'es-es': `Pelora guarda tus claves en tu teléfono y en ningún otro lugar.

**Qué guardamos.** Tus palabras y claves están cifradas en este dispositivo, junto a tus cuentas, contactos y ajustes. Tu agenda de direcciones también se guarda en nuestros servidores, cifrada con tus propias palabras, para que vuelva cuando restaures tu billetera. No podemos leerla.

**Qué vemos.** Para mostrar saldos y enviar transferencias, la aplicación pregunta a redes públicas y a nuestros servidores por tus direcciones. No las relacionamos con tu nombre ni vendemos datos.

**Qué ven los demás.** Las transferencias en una blockchain son públicas para siempre. Cuando compras con tarjeta, el socio de pagos pide los datos que la ley le exige.

**Tus opciones.** Puedes borrar la billetera en cualquier momento en los ajustes. Guarda tus 12 palabras: sin ellas nadie puede recuperar tus fondos.`,
};
